#pragma once
#include "data/Value.h"

namespace game::gs {

struct Token {
    // "identifier", "keyword", "for", "integer", "float", "string", "end", "error", or an operator's own text
    std::string_view type;
    rt::Value value;
};

// Splits an expression into tokens. A sign belongs to the digits after it, so "a-1" is not a subtraction.
class Lexer {
public:
    explicit Lexer(std::string_view input = {}) : _input(input) {}

    Token nextToken();

private:
    char peek(std::size_t ahead = 0) const {
        return _at + ahead < _input.size() ? _input[_at + ahead] : '\0';
    }
    bool take(std::string_view anyOf);
    void skipDigits();
    Token recognizeNumber();
    Token recognizeHexNumber(std::size_t start);
    Token recognizeString();
    void readEscape(std::string& text);
    Token recognizeIdentifier();

    std::string_view _input;
    std::size_t _at = 0;
};

}  // namespace game::gs
