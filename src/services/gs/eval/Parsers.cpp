#include "services/gs/eval/Parsers.h"

#include "data/StringUtil.h"
#include "services/gs/core/APIError.h"
#include "services/gs/expr/Coercions.h"

#include <algorithm>
#include <cmath>

namespace game::gs::eval {
namespace {

using Coercions::toNumber, Coercions::toText, rt::Value;
using Operand = BaseParser::Operand;
using Text = std::string_view;

constexpr Text PRODUCTS[] = {"*", "/"}, SUMS[] = {"+", "-"}, AND[] = {"&&"}, OR[] = {"||"};
constexpr Text COMPARISONS[] = {"<", ">", "<=", ">=", "==", "!="};
constexpr Text JOINS[] = {"*", "/", "+", "-", "&&", "||"};
constexpr Text SPECIAL_WORDS[] = {"true", "false", "null", "undefined", "NaN"};

bool isAmong(Text text, std::span<const Text> texts) {
    return std::ranges::find(texts, text) != texts.end();
}

// ---- finding the forms; the results are views into the text ----

bool isDigit(char letter) {
    return letter >= '0' && letter <= '9';
}

bool isOfAPath(char letter) {
    return isDigit(letter) || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
           letter == '-' || letter == '.' || letter == '_';
}

bool isOfAnOperand(char letter) {
    return isOfAPath(letter) || letter == '"';
}

Text takeWhile(Text& text, bool (*belongs)(char)) {
    const Text run(text.begin(), std::ranges::find_if_not(text, belongs));
    text.remove_prefix(run.size());
    return run;
}

bool take(Text& text, Text start) {
    if (!text.starts_with(start)) return false;
    text.remove_prefix(start.size());
    return true;
}

struct Binary {
    Text whole, left, op, right;
};

std::optional<Binary> findBinary(Text text, std::span<const Text> operators) {
    for (std::size_t space = text.find(' ', 1), next; space != Text::npos; space = next) {
        next = text.find(' ', space + 1);
        if (next == Text::npos || !isOfAnOperand(text[space - 1])) continue;
        const Text op = text.substr(space + 1, next - space - 1);
        if (op.size() > 2 || !isAmong(op, operators)) continue;
        Text rest = text.substr(next + 1);
        const Text right = takeWhile(rest, isOfAnOperand);
        if (right.empty()) continue;
        std::size_t start = space;
        while (start > 0 && isOfAnOperand(text[start - 1])) --start;
        return Binary{Text(text.begin() + start, right.end()), text.substr(start, space - start), op, right};
    }
    return {};
}

// Finds the first pair of brackets that is not empty and contains no other pair.
std::optional<Text> findInnermost(Text text, char opening, char closing) {
    for (std::size_t from = 0, end; (end = text.find(closing, from)) != Text::npos; from = end + 1) {
        const Text before = text.substr(from, end - from);
        const std::size_t start = before.rfind(opening);
        if (start != Text::npos && start + 1 < before.size())
            return text.substr(from + start, before.size() - start + 1);
    }
    return {};
}

Text insideOf(Text pair) {
    return pair.substr(1, pair.size() - 2);
}

struct ForEach {
    Text whole, collection, op, body;
};

std::optional<ForEach> findForEach(Text text) {
    constexpr Text CLOSING = "})$";
    std::map<Text, std::size_t> lastClosings;  // digits -> position of the last "})$" that they follow
    for (std::size_t at = 0; (at = text.find(CLOSING, at)) != Text::npos; ++at) {
        Text rest = text.substr(at + CLOSING.size());
        lastClosings[takeWhile(rest, isDigit)] = at;
    }
    for (std::size_t at = 0; (at = text.find('$', at)) != Text::npos; ++at) {
        Text rest = text.substr(at + 1);
        const Text marker = takeWhile(rest, isDigit);
        if (marker.empty() || !take(rest, "for each (")) continue;
        const Text collection = takeWhile(rest, isOfAPath);
        if (collection.empty() || !take(rest, ", ")) continue;
        const Text op =
            takeWhile(rest, [](char letter) { return Text("*/+-&|").find(letter) != Text::npos; });
        if (!isAmong(op, JOINS) || !take(rest, ", {")) continue;
        const std::size_t body = text.size() - rest.size(), end = lastClosings[marker];
        if (end < body) continue;
        return ForEach{text.substr(at, end + CLOSING.size() + marker.size() - at), collection, op,
                       text.substr(body, end - body)};
    }
    return {};
}

// ---- values ----

bool isNumber(Text token) {
    if (!take(token, "+")) take(token, "-");
    Text digits = takeWhile(token, isDigit);
    if (take(token, ".")) digits = takeWhile(token, isDigit);
    return token.empty() && !digits.empty();
}

Value elementOf(const Value& list, Text index) {
    const bool isPlain = index.size() < 10 && std::ranges::all_of(index, isDigit) &&
                         (index == "0" || (!index.empty() && index[0] != '0'));
    return isPlain ? list[Value(index).toInt()] : Value();
}

Value flattened(const Value& value) {
    return value.isArray() || value.isObject() ? Value(toText(value)) : value;
}

// Two lists or maps are equal only if the condition names both by the same path.
bool areLooselyEqual(const Operand& left, const Operand& right) {
    const Value first = flattened(left.value), second = flattened(right.value);
    if (first.isNothing() || second.isNothing()) return first.isNothing() && second.isNothing();
    if (!first.isText() || !second.isText()) return toNumber(first) == toNumber(second);
    return left.value.isText() || right.value.isText() ? first == second : left.token == right.token;
}

// Orders texts by their 16-bit units, so U+E000 to U+FFFF come after all characters that take two units.
std::partial_ordering orderOf(const Value& left, const Value& right) {
    if (!left.isText() || !right.isText()) return toNumber(left) <=> toNumber(right);
    const Text first = left.text(), second = right.text();
    const auto [here, there] = std::ranges::mismatch(first, second);
    if (here == first.end() || there == second.end()) return first.size() <=> second.size();
    const auto rankOf = [](unsigned char byte) { return byte == 0xee || byte == 0xef ? byte + 0x100 : byte; };
    return rankOf(*here) <=> rankOf(*there);
}

Value calculate(Text op, const Operand& left, const Operand& right) {
    const double first = toNumber(left.value), second = toNumber(right.value);
    return op == "*"   ? first * second
           : op == "/" ? first / second
           : op == "+" ? first + second
                       : first - second;
}

Value compare(Text op, const Operand& left, const Operand& right) {
    if (op == "==" || op == "!=") return areLooselyEqual(left, right) == (op == "==");
    const std::partial_ordering order = orderOf(flattened(left.value), flattened(right.value));
    return op == "<" ? order < 0 : op == ">" ? order > 0 : op == "<=" ? order <= 0 : order >= 0;
}

Value connect(Text op, const Operand& left, const Operand& right) {
    const bool first = BaseParser::convertToBoolean(left.value),
               second = BaseParser::convertToBoolean(right.value);
    return op == "&&" ? first && second : first || second;
}

}  // namespace

BaseParser::BaseParser(std::string expression, Value data, std::shared_ptr<Effort> effort)
    : _expression(std::move(expression)), _data(std::move(data)), _effort(std::move(effort)) {
    spendOn(_expression);
}

bool BaseParser::convertToBoolean(const Value& value) {
    const std::string text = toText(value);
    const double number = rt::textToNumber(text);
    return std::isnan(number) ? text == "true" || !isAmong(text, SPECIAL_WORDS) : number > 0;
}

Value BaseParser::extractObject(Text token) const {
    if (isNumber(token)) return rt::textToNumber(token);
    if (token.starts_with('"') && token.ends_with('"')) return rt::StringUtil::replaceAll(token, "\"", "");
    if (isAmong(token, SPECIAL_WORDS)) return token;

    Value value = _data;
    for (const Text segment : rt::StringUtil::split(token, '.')) {
        const bool isLength = segment == "length";
        if (value.isObject() && isLength) return value.size();
        if (value.isObject())
            value = Value(value[segment]);
        else if (value.isArray())
            value = isLength ? value.size() : elementOf(value, segment);
        else if (value.isText() && isLength)
            value = Coercions::lengthOf(value.text());
        else
            throw APIError("Cannot read '%s' at path %s", segment, token);
    }
    return value;
}

std::string BaseParser::evaluate(Text condition, const Value& data) const {
    if (++_effort->nesting > Effort::DEEPEST_NESTING) throw APIError("The condition nests too deep");
    std::string result = ExpressionParser(std::string(condition), data, _effort).parse();
    --_effort->nesting;
    return result;
}

void BaseParser::rewrite(Text partOfExpression, Text replacement) {
    if (++_effort->rewrites > Effort::MOST_REWRITES) throw APIError("The condition never comes to an end");
    _expression.replace(std::size_t(partOfExpression.data() - _expression.data()), partOfExpression.size(),
                        replacement);
    spendOn(_expression);
}

void BaseParser::rewriteAll(std::span<const Text> operators, Operation operation) {
    while (const std::optional<Binary> form = findBinary(_expression, operators)) {
        const Operand left{form->left, extractObject(form->left)},
            right{form->right, extractObject(form->right)};
        rewrite(form->whole, toText(operation(form->op, left, right)));
    }
}

// Counts the length of the text towards the limit, but never less than LEAST.
void BaseParser::spendOn(Text text) const {
    constexpr std::size_t LEAST = 100;
    _effort->read += std::max(text.size(), LEAST);
    if (text.size() > Effort::LONGEST_TEXT || _effort->read > Effort::MOST_READ)
        throw APIError("The condition is too long");
}

std::string ExpressionParser::parse() {
    if (ForEachParser::needsParsing(_expression))
        _expression = ForEachParser(_expression, _data, _effort).parse();
    if (PathVariableParser::needsParsing(_expression))
        _expression = PathVariableParser(_expression, _data, _effort).parse();
    _expression.insert(0, 1, '(').push_back(')');
    while (const std::optional<Text> group = findInnermost(_expression, '(', ')'))
        rewrite(*group, evaluateParenthesis(insideOf(*group)));
    return toText(extractObject(_expression));
}

std::string ExpressionParser::evaluateParenthesis(Text inside) const {
    std::string text(inside);
    if (MathParser::needsParsing(text)) text = MathParser(text, _data, _effort).parse();
    if (ComparisonParser::needsParsing(text)) text = ComparisonParser(text, _data, _effort).parse();
    if (BooleanParser::needsParsing(text)) text = BooleanParser(text, _data, _effort).parse();
    return text;
}

bool ForEachParser::needsParsing(Text text) {
    return findForEach(text).has_value();
}

std::string ForEachParser::parse() {
    while (const std::optional<ForEach> form = findForEach(_expression))
        rewrite(form->whole, evaluate(joinedResults(form->collection, form->op, form->body), _data));
    return _expression;
}

std::string ForEachParser::joinedResults(Text collection, Text op, Text body) const {
    const Value all = extractObject(collection);
    if (all.isNothing()) throw APIError("Missing iteratable object at path %s", collection);
    if (!all.isArray() && !all.isObject()) throw APIError("Object at path %s is not iterable", collection);

    std::string joined;
    Value data = _data;
    for (std::size_t i = 0; i < all.size() && joined.size() <= Effort::LONGEST_TEXT; ++i) {
        if (all.isArray())
            data.set("index", i).set("value", all[i]);
        else
            data.set("key", all.members()[i].key).set("value", all.members()[i].value);
        if (i > 0) joined.append(" ").append(op).append(" ");
        joined.append(evaluate(body, data));
    }
    return joined;
}

bool PathVariableParser::needsParsing(Text text) {
    return findInnermost(text, '[', ']').has_value();
}

std::string PathVariableParser::parse() {
    while (const std::optional<Text> form = findInnermost(_expression, '[', ']'))
        rewrite(*form, evaluate(insideOf(*form), _data));
    return _expression;
}

bool MathParser::needsParsing(Text text) {
    return findBinary(text, PRODUCTS) || findBinary(text, SUMS);
}

std::string MathParser::parse() {
    rewriteAll(PRODUCTS, calculate);
    rewriteAll(SUMS, calculate);
    return _expression;
}

bool ComparisonParser::needsParsing(Text text) {
    return findBinary(text, COMPARISONS).has_value();
}

std::string ComparisonParser::parse() {
    rewriteAll(COMPARISONS, compare);
    return _expression;
}

bool BooleanParser::needsParsing(Text text) {
    return findBinary(text, AND) || findBinary(text, OR);
}

std::string BooleanParser::parse() {
    rewriteAll(AND, connect);
    rewriteAll(OR, connect);
    return _expression;
}

}  // namespace game::gs::eval
