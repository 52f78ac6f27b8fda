#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/gs/expr/Program.h"

namespace game::gs {

// Runs a Program, with a stack. A name is looked up first in the current loops, then in the local data, then
// in the global data. Small mistakes in an expression (a missing member, a text in place of a number) give
// null, or throw an ExpressionError if the evaluation is strict.
class Engine {
public:
    static constexpr std::size_t MOST_STEPS = 1'000'000, LONGEST_TEXT = 65'536;

    explicit Engine(const rt::TimeSource& clock) : _clock(clock) {}

    // Both throw an ExpressionError.
    void load(Program);
    rt::Value evaluate(const rt::Value& globalData, const rt::Value& localData = {}, bool strict = false);

    bool strict() const { return _strictLevel > 0; }
    void setStrict(bool more) { _strictLevel += more ? 1 : -1; }

private:
    using Value = rt::Value;
    struct Protection {
        std::int64_t handler;
        std::size_t stackSize, loops;
    };

    std::uint8_t readByte();
    int readInt();
    const std::string& readName();
    Value pop();
    void push(Value value) { _stack.push_back(std::move(value)); }
    template <class... Arguments>
    Value softError(std::string_view format, const Arguments&... arguments) const {
        if (strict()) throw ExpressionError(format, arguments...);
        return nullptr;
    }

    void runAt(std::int64_t start);
    bool step();  // false at the instruction END
    void control(Opcode);
    const Value* localNamed(std::string_view) const;
    Value globalNamed(std::string_view) const;
    Value memberOf(const Value& container, std::string_view name) const;
    Value elementOf(const Value& container, const Value& index) const;
    Value binaryOp(Opcode, const Value& left, const Value& right);
    Value numericBinaryOp(Opcode, const Value& left, const Value& right) const;
    void iter();
    void spend(std::size_t steps) { _steps += steps; }

    // Builtins.cpp
    Value callBuiltin(const std::string& name, int count);
    bool checkArgs(int count, int required, std::string_view name);  // false if arguments are missing
    std::optional<std::vector<Value>> enumerate(const Value&, std::string_view asker);

    const rt::TimeSource& _clock;
    Program _program;
    std::vector<std::string> _stringTable;
    std::int64_t _pc = 0, _end = 0;

    Value _globalData, _localData;
    std::vector<std::pair<std::string_view, Value>> _loopNames;
    std::vector<Value> _stack;
    std::vector<Protection> _tryStack;
    int _strictLevel = 0;
    std::size_t _steps = 0;
};

}  // namespace game::gs
