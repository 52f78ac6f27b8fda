#include "services/gs/expr/Engine.h"

#include "services/gs/expr/Coercions.h"

#include <cmath>

namespace game::gs {
namespace {

using namespace Coercions;
using enum Opcode;
using rt::Value;

struct Named {
    Opcode opcode;
    std::string_view name;
};
constexpr Named SIGNS[] = {{ADD, "+"}, {SUB, "-"},   {MUL, "*"}, {MOD, "%"},  {POW, "**"},
                           {GT, ">"},  {GTEQ, ">="}, {LT, "<"},  {LTEQ, "<="}};
constexpr Named RESERVED[] = {{AND, "Bitwise-and"}, {NOT, "Bitwise-not"}, {OR, "Bitwise-or"},
                              {SET, "Assignment"},  {SHL, "Shift-left"},  {SHR, "Shift-right"},
                              {XOR, "Bitwise-xor"}};

std::string_view nameIn(std::span<const Named> table, Opcode opcode) {
    const auto found = std::ranges::find(table, opcode, &Named::opcode);
    return found == table.end() ? std::string_view() : found->name;
}

double calculate(Opcode operation, double left, double right) {
    switch (operation) {
    case ADD: return left + right;
    case SUB: return left - right;
    case MUL: return left * right;
    case MOD: return std::fmod(left, right);
    default: return std::pow(left, right);
    }
}

}  // namespace

// ---- the program ----

void Engine::load(Program program) {
    _program = std::move(program);
    _stringTable.clear();
    _pc = 0;
    _end = std::ssize(_program.bytes);
    try {
        if (const int version = readInt(); version != Program::VERSION)
            throw ExpressionError("Compiled version %d not %d", version, Program::VERSION);
        const int tables = readInt();
        _pc = tables;
        for (int names = readInt(); names > 0; --names) {
            std::string& name = _stringTable.emplace_back();
            const int high = readByte();
            for (int length = high << 8 | readByte(); length > 0; --length) name.push_back(char(readByte()));
        }
        _end = tables;
    } catch (const ExpressionError&) {
        _end = 0;
        throw;
    }
}

std::uint8_t Engine::readByte() {
    if (_pc < 0 || _pc >= _end) throw ExpressionError("The program ends too soon");
    return _program.bytes[std::size_t(_pc++)];
}

int Engine::readInt() {
    std::uint32_t number = 0;
    for (int i = 0; i < 4; ++i) number = number << 8 | readByte();
    return int(number);
}

const std::string& Engine::readName() {
    const auto index = std::size_t(readInt());
    if (index >= _stringTable.size()) throw ExpressionError("There is no such name");
    return _stringTable[index];
}

Value Engine::pop() {
    if (_stack.empty()) throw ExpressionError("Stack underflow!");
    Value top = std::move(_stack.back());
    _stack.pop_back();
    return top;
}

// ---- running ----

Value Engine::evaluate(const Value& globalData, const Value& localData, bool strict) {
    _strictLevel = strict;
    _globalData = globalData;
    _localData = localData;
    _stack.clear();
    _tryStack.clear();
    _loopNames.clear();
    _steps = 0;
    runAt(Program::HEADER_SIZE);
    _globalData = _localData = {};  // if we kept the state, its next change would have to copy it
    if (_stack.size() > 1) throw ExpressionError("Too many values!");
    return pop();
}

// For each element of a loop, `iter` calls this function again. After an error, the call that ran the
// innermost TRY continues at the TRY's handler, and the loops inside the TRY end.
void Engine::runAt(std::int64_t start) {
    const std::size_t outerProtections = _tryStack.size();
    for (_pc = start;;) {
        if (++_steps > MOST_STEPS) throw ExpressionError("It takes too long");
        try {
            if (!step()) return;
        } catch (const ExpressionError&) {
            if (_tryStack.size() <= outerProtections) throw;
            const Protection& innermost = _tryStack.back();
            _stack.resize(std::min(_stack.size(), innermost.stackSize));
            _loopNames.resize(std::min(_loopNames.size(), innermost.loops));
            _pc = innermost.handler;
            spend(100);
        }
    }
}

bool Engine::step() {
    switch (const auto opcode = Opcode(readByte())) {
    case END: return false;
    case NOOP: break;
    case POP: pop(); break;
    case PUSH: {
        const auto index = std::size_t(readInt());
        if (index >= _program.constants.size()) throw ExpressionError("There is no such constant");
        push(_program.constants[index]);
        break;
    }
    case VREF: {
        const std::string& name = readName();
        const Value* local = localNamed(name);
        push(local ? *local : globalNamed(name));
        break;
    }
    case GREF: push(globalNamed(readName())); break;
    case PREF: {
        const std::string& name = readName();
        push(memberOf(pop(), name));
        break;
    }
    case FUNC: {
        const std::string& name = readName();
        push(callBuiltin(name, readInt()));
        break;
    }
    case LOGNOT: push(!toBoolean(pop())); break;
    case NEG: {
        const Value operand = pop();
        push(operand.isNumber() ? -operand.toDouble() : softError("Cannot negate %s", toText(operand)));
        break;
    }
        // clang-format off
    case ADD: case SUB: case MUL: case DIV: case MOD: case POW: case GT: case GTEQ: case LT: case LTEQ:
    case EQ: case NE: case LOGAND: case LOGOR: case EREF: {
        // clang-format on
        const Value right = pop(), left = pop();
        push(binaryOp(opcode, left, right));
        break;
    }
    default: control(opcode);
    }
    return true;
}

void Engine::control(Opcode opcode) {
    const auto target = [this] {
        const int offset = readInt();
        return _pc + offset;
    };
    switch (opcode) {
    case ITER: return iter();
    case JUMP: _pc = target(); return;
    case COND:
        if (const std::int64_t otherwise = target(); !toBoolean(pop())) _pc = otherwise;
        return;
    case TRY: return _tryStack.push_back({target(), _stack.size(), _loopNames.size()});
    case CATCH:
        if (readInt() != -1) throw ExpressionError("Catch for specific types not implemented yet");
        return void(readInt());
    case ENDTRY:
        if (_tryStack.empty()) throw ExpressionError("Try-catch stack underflow!");
        return _tryStack.pop_back();
    case STRICT:
    case NONSTRICT: return setStrict(opcode == STRICT);
    default:
        if (nameIn(RESERVED, opcode).empty()) throw ExpressionError("There is no opcode %d", int(opcode));
        throw ExpressionError("%s not implemented yet", nameIn(RESERVED, opcode));
    }
}

void Engine::iter() {
    const std::string& name = readName();
    const int length = readInt();
    const std::int64_t body = _pc;
    if (localNamed(name)) throw ExpressionError("For: Name %s already exists", name);
    if (std::ssize(_loopNames) >= Program::DEEPEST_NESTING) throw ExpressionError("Nested too deeply");

    const std::optional<std::vector<Value>> elements = enumerate(pop(), "for");
    Value results = elements ? Value::array() : nullptr;
    for (std::size_t i = 0; elements && i < elements->size(); ++i) {
        const std::size_t outerLoops = _loopNames.size();
        _loopNames.emplace_back(name, (*elements)[i]);
        runAt(body);
        _loopNames.resize(outerLoops);
        results.add(pop());
    }
    push(std::move(results));
    _pc = body + length;
}

// ---- names and members ----

const Value* Engine::localNamed(std::string_view name) const {
    for (const auto& [loopName, value] : _loopNames)
        if (loopName == name) return &value;
    return _localData.has(name) ? &_localData[name] : nullptr;
}

Value Engine::globalNamed(std::string_view name) const {
    if (_globalData.isNothing()) return softError("No global variable data defined");
    return _globalData.has(name) ? _globalData[name] : softError("Variable %s not found", name);
}

Value Engine::memberOf(const Value& container, std::string_view name) const {
    if (container.isNothing()) return softError("Reference to %s on null object", name);
    if (name == "length" && container.isArray()) return container.size();
    if (name == "length" && container.isText()) return lengthOf(container.text());
    return container.isObject() && container.has(name) ? container[name]
                                                       : softError("Property %s not found", name);
}

Value Engine::elementOf(const Value& container, const Value& index) const {
    if (container.isNothing())
        return softError("Index %s of a non-array (%s)", toText(index), toText(container));
    if (!container.isArray())
        return index.isText() ? memberOf(container, index.text())
                              : softError("Property name %s not a string", toText(index));
    if (!isInteger(index)) return softError("Array index %s not an integer", toText(index));
    const int place = index.toInt();
    return std::size_t(place) < container.size() ? container[place]
                                                 : softError("Array index %d out of range", place);
}

// ---- operators ----

Value Engine::binaryOp(Opcode operation, const Value& left, const Value& right) {
    if (operation == EREF) return elementOf(left, right);
    if (operation == LOGAND) return toBoolean(left) && toBoolean(right);
    if (operation == LOGOR) return toBoolean(left) || toBoolean(right);
    spend(left.size() + right.size() + (left.text().size() + right.text().size()) / 64);
    if (operation == EQ || operation == NE) return equals(left, right) == (operation == EQ);
    if (operation != ADD || left.isNumber())
        return numericBinaryOp(operation, left.isNothing() ? 0 : left, right.isNothing() ? 0 : right);

    std::string joined = left.isNothing() ? std::string() : toText(left);
    if (!right.isNothing()) joined.append(toText(right));
    if (joined.size() > LONGEST_TEXT) throw ExpressionError("A text is too long");
    return joined;
}

Value Engine::numericBinaryOp(Opcode operation, const Value& left, const Value& right) const {
    if (operation == DIV) return toNumber(left) / toNumber(right);
    if (!left.isNumber() || !right.isNumber())
        return softError("Cannot do %s %s %s", toText(left), nameIn(SIGNS, operation), toText(right));
    const double a = left.toDouble(), b = right.toDouble();
    switch (operation) {
    case GT: return a > b;
    case GTEQ: return a >= b;
    case LT: return a < b;
    case LTEQ: return a <= b;
    default:
        const double result = calculate(operation, a, b);
        return isInteger(left) && isInteger(right) ? Value(wrapped(result)) : Value(result);
    }
}

}  // namespace game::gs
