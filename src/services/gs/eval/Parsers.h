// The steps that rewrite a condition (see Evaluator.h), with one class for each form.
#pragma once
#include "data/Value.h"

#include <memory>

namespace game::gs::eval {

class Parser {
public:
    virtual std::string parse() = 0;  // returns the text with this form replaced; throws an APIError

protected:
    ~Parser() = default;
};

class BaseParser : public Parser {
public:
    // The cost of one condition so far. Without limits, some conditions would never end: `[name]` is replaced
    // by the player's name, which may itself be "[name]".
    struct Effort {
        static constexpr std::size_t MOST_REWRITES = 10'000, MOST_READ = 1 << 24, LONGEST_TEXT = 65'536;
        static constexpr int DEEPEST_NESTING = 200;

        std::size_t rewrites = 0, read = 0;
        int nesting = 0;
    };

    struct Operand {
        std::string_view token;
        rt::Value value;
    };

    BaseParser(std::string expression, rt::Value data, std::shared_ptr<Effort> = std::make_shared<Effort>());

    static bool convertToBoolean(const rt::Value&);  // of all numbers, only those above zero are true

protected:
    using Operation = rt::Value (*)(std::string_view op, const Operand& left, const Operand& right);

    rt::Value extractObject(std::string_view token) const;
    std::string evaluate(std::string_view condition, const rt::Value& data) const;
    void rewrite(std::string_view partOfExpression, std::string_view replacement);
    void rewriteAll(std::span<const std::string_view> operators, Operation);
    void spendOn(std::string_view text) const;

    std::string _expression;
    const rt::Value _data;
    const std::shared_ptr<Effort> _effort;
};

class ExpressionParser final : public BaseParser {  // a whole condition
public:
    using BaseParser::BaseParser;
    std::string parse() override;

private:
    std::string evaluateParenthesis(std::string_view inside) const;
};

class ForEachParser final : public BaseParser {  // $1for each (list, &&, {value > index})$1
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view);
    std::string parse() override;

private:
    std::string joinedResults(std::string_view collection, std::string_view op, std::string_view body) const;
};

class PathVariableParser final : public BaseParser {  // levels.[current].stars
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view);
    std::string parse() override;
};

class MathParser final : public BaseParser {
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view);
    std::string parse() override;
};

class ComparisonParser final : public BaseParser {
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view);
    std::string parse() override;
};

class BooleanParser final : public BaseParser {  // always evaluates both sides
public:
    using BaseParser::BaseParser;
    static bool needsParsing(std::string_view);
    std::string parse() override;
};

}  // namespace game::gs::eval
