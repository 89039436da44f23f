#include "base/teskel/native/util/Dialog.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "base/common/cfg/Config.h"
#include "base/java/net/URLDecoder.h"
#include "base/teskel/native/Ask.h"
#include "host/Process.h"
#include "host/drawing/Screen.h"

namespace tarnwick::velto::teskel::native::util {
namespace {

constexpr char16_t kNothing[] = u"\0";

std::string MiddleOfGame() {
    constexpr int32_t kLower = 80;  // so that the window leaves the game's own title free
    return std::to_string(host::Screen::Width() / 2) + "," +
           std::to_string(host::Screen::Height() / 2 + kLower);
}

std::string PrintedBy(const std::vector<std::string>& command) {
    std::string printed;
    host::Process program(command);
    while (const std::optional<std::string> more = program.Read()) {
        printed += *more;
        if (more->empty()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return printed;
}

String Decoded(const String& piece) {
    const String text = piece.Trim(u"\"");
    if (text == kNothing) return nullptr;
    return java::net::URLDecoder::Decode(text.Replace(u"+", u"%2B"));  // here a "+" is no blank
}

Array<String> AnswerOf(const std::string& printed) {
    const String text = String::FromUtf8(printed);
    if (text.IsNullOrEmpty() || text == kNothing) return nullptr;
    std::vector<String> pieces = text.Split(u' ');
    std::ranges::transform(pieces, pieces.begin(), Decoded);
    return Array<String>::Of(pieces);
}

}  // namespace

Array<String> Dialog::ShowTeskelDialog(const std::vector<Value>& arguments) {
    if (!common::cfg::Config::TESKEL_EDITOR) return nullptr;
    return Ask([&](host::Device& device) -> Array<String> {
        std::vector<std::string> command{device.WebPreview(), MiddleOfGame()};
        if (command.front().empty()) return nullptr;
        for (const Value& argument : arguments)
            if (!argument.IsNone()) command.push_back(argument.ToString().ToUtf8());
        return AnswerOf(PrintedBy(command));
    });
}

Array<String> Dialog::ShowTeskelDialog(const OnClosed& onClosed, const std::vector<Value>& arguments) {
    const Array<String> answer = ShowTeskelDialog(arguments);
    onClosed(nullptr);
    return answer;
}

}  // namespace tarnwick::velto::teskel::native::util
