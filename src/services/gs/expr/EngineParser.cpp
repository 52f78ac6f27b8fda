#include "services/gs/expr/EngineParser.h"

#include "services/gs/core/Injector.h"
#include "services/gs/expr/Lexer.h"

namespace game::gs {
namespace {

using rt::Value;
using enum Opcode;

const Injectable<EngineParser> CLASS{"com.vantor.gs.expr.EngineParser"};

// Compiles one expression. The functions are in the order of precedence, the lowest first.
class Compiler {
public:
    explicit Compiler(std::string_view source) : _lexer(source), _token(_lexer.nextToken()) {}

    Program parseStream() {
        emitInt(Program::VERSION);
        emitInt(0);
        expr();
        refuseLexicalError();
        if (_token.type != "end") throw ExpressionError("token=%s", _token.type);
        emit(END);
        emitTables();
        return std::move(_program);
    }

private:
    using Rule = void (Compiler::*)();
    using Operators = std::initializer_list<std::pair<std::string_view, Opcode>>;

    // ---- tokens ----

    bool accept(std::string_view type) {
        if (_token.type != type) return false;
        _accepted = std::exchange(_token, _lexer.nextToken()).value;
        return true;
    }
    void refuseLexicalError() const {
        if (_token.type == "error") throw ExpressionError("%s", _token.value);
    }
    Value expect(std::string_view type) {
        refuseLexicalError();
        if (!accept(type)) throw ExpressionError("Unexpected %s (expected %s)", _token.type, type);
        return _accepted;
    }

    // ---- code ----

    void writeAt(std::size_t place, int number) {
        for (std::size_t i = 0; i < 4; ++i) _program.bytes[place + i] = std::uint8_t(number >> (24 - 8 * i));
    }
    std::size_t emitInt(int number) {
        const std::size_t place = _program.bytes.size();
        _program.bytes.resize(place + 4);
        writeAt(place, number);
        return place;
    }
    void emit(Opcode opcode) { _program.bytes.push_back(std::uint8_t(opcode)); }
    std::size_t emit(Opcode opcode, int operand) {
        emit(opcode);
        return emitInt(operand);
    }
    void emitJumpToHereAt(std::size_t place) { writeAt(place, int(_program.bytes.size() - place - 4)); }

    static int indexIn(std::vector<Value>& table, const Value& entry) {
        const auto index = std::ranges::find(table, entry) - table.begin();
        if (index == std::ssize(table)) table.push_back(entry);
        return int(index);
    }
    int addString(const Value& name) { return indexIn(_stringTable, name); }
    int addConstant(const Value& constant) { return indexIn(_program.constants, constant); }

    void emitTables() {
        std::vector<std::uint8_t>& bytes = _program.bytes;
        writeAt(4, int(bytes.size()));
        emitInt(int(_stringTable.size()));
        for (const Value& entry : _stringTable) {
            const std::string_view name = entry.text();
            if (name.size() > UINT16_MAX) throw ExpressionError("A name is too long");
            bytes.push_back(std::uint8_t(name.size() >> 8));
            bytes.push_back(std::uint8_t(name.size()));
            bytes.insert(bytes.end(), name.begin(), name.end());
        }
        emitInt(int(_program.constants.size()));
    }

    // ---- the grammar ----

    void nested(Rule rule) {
        if (++_depth > Program::DEEPEST_NESTING) throw ExpressionError("Nested too deeply");
        (this->*rule)();
        --_depth;
    }
    void leftToRight(Rule operand, Operators operators) {
        for ((this->*operand)();;) {
            const auto found = std::ranges::find(operators, _token.type, &Operators::value_type::first);
            if (found == operators.end()) return;
            accept(found->first);
            (this->*operand)();
            emit(found->second);
        }
    }

    void expr() { nested(&Compiler::for_expr); }
    void for_expr() {
        if (!accept("for")) return if_expr();
        const Value name = expect("identifier");
        if (expect("identifier") != "in")
            throw ExpressionError("Unexpected %s (expected 'in')", "identifier");
        if_expr();
        expect(":");
        emit(ITER, addString(name));
        const std::size_t toTheEnd = emitInt(0);
        if_expr();
        emit(END);
        emitJumpToHereAt(toTheEnd);
    }
    void if_expr() {
        or_expr();
        if (!accept("?")) return;
        const std::size_t toElse = emit(COND, 0);
        or_expr();
        expect(":");
        const std::size_t toTheEnd = emit(JUMP, 0);
        emitJumpToHereAt(toElse);
        expr();
        emitJumpToHereAt(toTheEnd);
    }
    void or_expr() { leftToRight(&Compiler::and_expr, {{"||", LOGOR}}); }
    void and_expr() { leftToRight(&Compiler::not_expr, {{"&&", LOGAND}}); }
    void not_expr() {
        if (!accept("!")) return eq_expr();
        nested(&Compiler::not_expr);
        emit(LOGNOT);
    }
    void eq_expr() { leftToRight(&Compiler::comp_expr, {{"==", EQ}, {"!=", NE}}); }
    void comp_expr() { leftToRight(&Compiler::add_expr, {{">", GT}, {">=", GTEQ}, {"<", LT}, {"<=", LTEQ}}); }
    void add_expr() { leftToRight(&Compiler::mult_expr, {{"+", ADD}, {"-", SUB}}); }
    void mult_expr() { leftToRight(&Compiler::unary_expr, {{"*", MUL}, {"/", DIV}, {"%", MOD}}); }
    void unary_expr() {
        const std::string_view sign = _token.type;
        if (!accept("+") && !accept("-") && !accept("~")) return pow_expr();
        nested(&Compiler::unary_expr);
        if (sign != "+") emit(sign == "-" ? NEG : NOT);
    }
    void pow_expr() {
        primary_expr();
        trailer_expr();
        if (!accept("**")) return;
        nested(&Compiler::unary_expr);
        emit(POW);
    }
    void trailer_expr() {
        for (;;) {
            if (accept(".")) {
                emit(PREF, addString(expect("identifier")));
                continue;
            }
            if (!accept("[")) return;
            expr();
            expect("]");
            emit(EREF);
        }
    }

    // If an operand is missing, no code is written for it, and the engine fails later because a value is
    // missing.
    void primary_expr() {
        if (accept("(")) {
            expr();
            expect(")");
        } else if (accept("identifier")) {
            const Value name = _accepted;
            accept("(") ? call(name) : void(emit(VREF, addString(name)));
        } else if (accept("::")) {
            emit(GREF, addString(expect("identifier")));
        } else if (accept("keyword") || accept("integer") || accept("float") || accept("string")) {
            emit(PUSH, addConstant(_accepted));
        }
    }
    void call(const Value& name) {
        int count = 0;
        if (!accept(")")) {
            if (name == "defined") return definedForm();
            count = arg_list();
            expect(")");
        }
        emit(FUNC, addString(name));
        emitInt(count);
    }
    int arg_list() {
        int count = 1;
        for (expr(); accept(","); ++count) expr();
        return count;
    }

    // defined(path) is true if the path can be evaluated strictly, and false after any error.
    void definedForm() {
        emit(STRICT);
        const std::size_t toHandler = emit(TRY, 0);
        emit(VREF, addString(expect("identifier")));
        trailer_expr();
        expect(")");
        emit(POP);
        emit(PUSH, addConstant(true));
        const std::size_t toTheEnd = emit(JUMP, 0);
        emitJumpToHereAt(toHandler);
        emit(CATCH, -1);
        emitInt(0);
        emit(PUSH, addConstant(false));
        emitJumpToHereAt(toTheEnd);
        emit(ENDTRY);
        emit(NONSTRICT);
    }

    Lexer _lexer;
    Token _token;
    Value _accepted;
    Program _program;
    std::vector<Value> _stringTable;
    int _depth = 0;
};

}  // namespace

Program EngineParser::parse(std::string_view source) {
    return Compiler(source).parseStream();
}

}  // namespace game::gs
