// One line of a script, read token by token. Every complaint names the file and the line.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/content/scripts/ScriptCompiler.h"

namespace tarnwick::content {

struct Token {
    enum class Kind { Name, Number, Integer, Text, Sign, End };  // an Integer is "$n"

    Kind kind;
    std::string text;  // of a Text without its quotes
};

class Tokens {
public:
    Tokens(std::string file, const ScriptLine& line);

    const Token& Peek(size_t ahead = 0) const;
    const Token& Take();
    bool AtEnd() const { return Peek().kind == Token::Kind::End; }
    // A sign, or a keyword in any letter case.
    bool Is(std::string_view word, size_t ahead = 0) const;
    bool Accept(std::string_view word);
    void Expect(std::string_view word);
    bool AcceptLast(std::string_view sign);  // takes it from the end of the line

    const std::string& File() const { return file_; }
    int32_t Line() const { return line_; }
    [[noreturn]] void Fail(const std::string& why) const;
    [[noreturn]] void FailFor(const std::string& wanted) const;  // "expected …, but found …"

private:
    // Each takes its token from the front of `rest`.
    Token ReadToken(std::string_view& rest) const;
    std::string ReadQuoted(std::string_view& rest) const;

    const std::string file_;
    const int32_t line_;
    std::vector<Token> tokens_;
    size_t next_ = 0;
};

}  // namespace tarnwick::content
