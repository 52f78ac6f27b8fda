// The little language in which the server writes scores, conditions and the templates in links
//
//     events["pie_20240106"].collectionScore          sum(for level in levels : level.stars)
//
// EngineParser compiles a text to a Program, an Engine runs it on the player's state, and
// ExpressionEvaluator does both for callers that want a value and no exceptions. The texts come from outside,
// so the compiler limits their nesting, and the engine limits the number of steps.
#pragma once
#include "services/gs/core/APIError.h"

#include <vector>

namespace game::gs {

struct ExpressionError : APIError {
    ExpressionError() : APIError(std::string("Expression error")) {}
    template <class... Arguments>
    explicit ExpressionError(std::string_view format, const Arguments&... arguments)
        : APIError(std::string("Expression error: ").append(gs::sprintf(format, arguments...))) {}
};

// clang-format off
enum class Opcode : std::uint8_t {
    END, ADD, AND, FUNC, COND, DIV, EQ, EREF, GREF, GT, GTEQ, ITER, JUMP, LOGAND, LOGNOT, LOGOR, LT, LTEQ, MOD, MUL,
    NE, NEG, NOOP, NOT, OR, POP, POW, PREF, PUSH, SET, SHL, SHR, SUB, VREF, XOR, TRY, CATCH, ENDTRY, STRICT,
    NONSTRICT, Count
};
// clang-format on

// The bytes contain the version, the position of the tables, the code, the names and the number of constants.
// An instruction is its opcode followed by its operands. Numbers are big-endian. They have four bytes, but
// the length of a name has two.
struct Program {
    static constexpr int VERSION = 1, HEADER_SIZE = 8, DEEPEST_NESTING = 200;

    std::vector<std::uint8_t> bytes;
    std::vector<rt::Value> constants;
};

}  // namespace game::gs
