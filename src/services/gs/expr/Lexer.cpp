#include "services/gs/expr/Lexer.h"

#include <cmath>

namespace game::gs {
namespace {

constexpr std::string_view DIGITS = "0123456789", HEX_DIGITS = "0123456789abcdefABCDEF";

// Longer operators first, since the first match counts.
constexpr std::string_view OPERATORS[] = {"||", "&&", "==", "!=", ">>", ">=", "<<", "<=", "**", "*=",
                                          "/=", "%=", "::", "++", "+=", "--", "-=", "?",  "~",  "(",
                                          ")",  "[",  "]",  ",",  "|",  "&",  "=",  "!",  ">",  "<",
                                          "*",  "/",  "%",  ":",  "+",  "-",  "."};

bool isDigit(char c) {
    return c >= '0' && c <= '9';
}

bool isLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

unsigned hexValue(char digit) {
    return unsigned(isDigit(digit) ? digit - '0' : (digit | 0x20) - 'a' + 10);
}

Token error(std::string message, std::string_view about = {}) {
    return {"error", message.append(about)};
}

void appendUtf8(std::string& text, unsigned code) {
    if (code < 0x80) return text.push_back(char(code));
    text.push_back(char(code < 0x800 ? 0xc0 | code >> 6 : 0xe0 | code >> 12));
    if (code >= 0x800) text.push_back(char(0x80 | (code >> 6 & 0x3f)));
    text.push_back(char(0x80 | (code & 0x3f)));
}

}  // namespace

bool Lexer::take(std::string_view anyOf) {
    const bool found = _at < _input.size() && anyOf.find(peek()) != anyOf.npos;
    _at += found;
    return found;
}

void Lexer::skipDigits() {
    while (take(DIGITS)) {
    }
}

Token Lexer::nextToken() {
    if (_at >= _input.size()) return {"end", {}};
    while (_at + 1 < _input.size() && take(" \t\n")) {
    }  // does not skip the last character, so a space at the end is an error

    const char first = peek();
    if (isDigit(first) || ((first == '+' || first == '-' || first == '.') && isDigit(peek(1))))
        return recognizeNumber();
    if (isLetter(first)) return recognizeIdentifier();
    if (take("\"")) return recognizeString();
    for (const std::string_view sign : OPERATORS) {
        if (!_input.substr(_at).starts_with(sign)) continue;
        _at += sign.size();
        return {sign, {}};
    }
    return error("Unexpected ", _input.substr(_at++, 1));
}

Token Lexer::recognizeNumber() {
    const std::size_t start = _at;
    const auto text = [&] { return _input.substr(start, _at - start); };
    take("+-");
    skipDigits();
    if ((text() == "0" || text() == "-0") && take("xX")) return recognizeHexNumber(start);

    bool isReal = take(".");
    skipDigits();
    if (take("eE")) {
        isReal = true;
        take("+-");
        skipDigits();
    }
    const std::string_view written = text();
    isReal |= take("f");
    const double number = rt::textToNumber(written);
    if (std::isnan(number)) return error(isReal ? "Cannot parse float: " : "Cannot parse integer: ", written);
    return {isReal ? "float" : "integer", number};
}

Token Lexer::recognizeHexNumber(std::size_t start) {
    const std::size_t digits = _at;
    double number = 0;
    while (take(HEX_DIGITS)) number = number * 16 + hexValue(_input[_at - 1]);
    if (_at == digits) return error("Cannot parse hex: ", _input.substr(start, _at - start));
    return {"integer", _input[start] == '-' ? -number : number};
}

Token Lexer::recognizeString() {
    std::string text;
    while (_at < _input.size()) {
        const char next = _input[_at++];
        if (next == '"') return {"string", text};
        if (next != '\\')
            text.push_back(next);
        else if (_at < _input.size())
            readEscape(text);
    }
    return error("Unexpected end of string");
}

void Lexer::readEscape(std::string& text) {
    constexpr std::string_view LETTERS = "nrtbf", MEANINGS = "\n\r\t\b\f";
    if (take("ux")) {
        unsigned code = 0;
        for (int i = 0; i < 4 && take(HEX_DIGITS); ++i) code = code * 16 + hexValue(_input[_at - 1]);
        return appendUtf8(text, code);
    }
    const char letter = _input[_at++];
    const std::size_t known = LETTERS.find(letter);
    text.push_back(known == LETTERS.npos ? letter : MEANINGS[known]);
}

Token Lexer::recognizeIdentifier() {
    const std::size_t start = _at;
    while (isLetter(peek()) || isDigit(peek())) ++_at;
    const std::string_view word = _input.substr(start, _at - start);
    if (word == "true" || word == "True") return {"keyword", true};
    if (word == "false" || word == "False") return {"keyword", false};
    if (word == "null" || word == "Null") return {"keyword", nullptr};
    if (word == "undefined" || word == "Undefined") return {"keyword", "undefined"};
    return word == "for" ? Token{"for", {}} : Token{"identifier", word};
}

}  // namespace game::gs
