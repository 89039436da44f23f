/*
 * Turns a script into steps, each a frame number and an action, and plays those of the current
 * frame. The constructor reads the whole text at once: the table of verbs picks a reader, which
 * takes its values from the line and returns an action holding copies of them. A bad line thus
 * fails before anything is played. Most actions report to Input, whose own NextFrame makes the
 * reports visible, while a new size goes straight to Screen.
 */
#include "host/input/InputScript.h"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <stdexcept>

#include "host/Utf16.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"

namespace tarnwick::host {
namespace {

using Action = std::function<void()>;

struct NamedKey {
    const char* name;
    int32_t code;
};

constexpr NamedKey kKeys[] = {
    {"Backspace", key::Backspace},
    {"Tab", key::Tab},
    {"Return", key::Return},
    {"Escape", key::Escape},
    {"Space", key::Space},
    {"Up", key::Up},
    {"Down", key::Down},
    {"Right", key::Right},
    {"Left", key::Left},
    {"LeftShift", key::LeftShift},
    {"RightShift", key::RightShift},
};

int32_t ReadKey(std::istream& line) {
    std::string name;
    line >> name;
    for (const NamedKey& known : kKeys) {
        if (name == known.name) return known.code;
    }
    // A single character is its own code, so "5" is the digit key, 53, and not code 5. Longer
    // numbers such as "273" are read as codes.
    if (name.size() == 1) return name[0];
    size_t used = 0;
    const int32_t code = std::stoi(name, &used);
    // std::stoi stops at the first character that isn't a digit and would take "12ab" for 12.
    if (used != name.size()) throw std::invalid_argument(name);
    return code;
}

Point ReadPoint(std::istream& line) {
    Point at;
    line >> at.x >> at.y;
    return at;
}

// Reports the same as the window does for its left button.
void Press(Point at, bool down) {
    constexpr int32_t kLeftButton = 0, kMouseFinger = 0;
    // Turned over when played, not when read, so that a size set earlier in the run counts.
    at.y = static_cast<float>(Screen::Height()) - at.y;
    Input::Current().ReportMouse(at);
    Input::Current().ReportMouseButton(kLeftButton, down);
    Input::Current().ReportFinger(kMouseFinger, at, down);
}

Action ReadTap(std::istream& line) {
    // The capture reads the point now, while the line is there; the body runs when the step is
    // played.
    return [at = ReadPoint(line)] {
        Press(at, true);
        Press(at, false);
    };
}

Action ReadDown(std::istream& line) {
    return [at = ReadPoint(line)] { Press(at, true); };
}

Action ReadUp(std::istream& line) {
    return [at = ReadPoint(line)] { Press(at, false); };
}

Action ReadKeyPress(std::istream& line) {
    return [code = ReadKey(line)] {
        // Both reports come in one frame, but Input shows one change of a key a frame: down first,
        // up in the next.
        Input::Current().ReportKey(code, true);
        Input::Current().ReportKey(code, false);
    };
}

Action ReadHold(std::istream& line) {
    return [code = ReadKey(line)] { Input::Current().ReportKey(code, true); };
}

Action ReadRelease(std::istream& line) {
    return [code = ReadKey(line)] { Input::Current().ReportKey(code, false); };
}

Action ReadType(std::istream& line) {
    std::string text;
    // Takes the rest of the line with its inner blanks. With nothing after the verb getline fails,
    // and the line is refused.
    std::getline(line >> std::ws, text);
    return [typed = Utf16(text)] { Input::Current().ReportText(typed); };
}

Action ReadWheel(std::istream& line) {
    float notches = 0;
    line >> notches;
    return [notches] { Input::Current().ReportScroll({0, notches}); };
}

Action ReadStick(std::istream& line) {
    std::string axis;
    float value = 0;
    line >> axis >> value;
    return [axis, value] { Input::Current().ReportAxis(axis, value); };
}

Action ReadSize(std::istream& line) {
    int32_t width = 0, height = 0;
    line >> width >> height;
    return [width, height] { Screen::SetSize(width, height); };
}

struct Verb {
    const char* name;
    Action (*read)(std::istream& line);
};

// "move" can share the reader of "down": for a finger already down, Input just takes the new
// place, and a button reported down again changes nothing.
constexpr Verb kVerbs[] = {
    {"tap", ReadTap},      {"down", ReadDown},   {"move", ReadDown},       {"up", ReadUp},
    {"key", ReadKeyPress}, {"hold", ReadHold},   {"release", ReadRelease}, {"type", ReadType},
    {"wheel", ReadWheel},  {"stick", ReadStick}, {"size", ReadSize},
};

}  // namespace

InputScript::InputScript(const std::string& text) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line[0] == '#') continue;
        steps_.push_back(Read(line));
    }
}

InputScript::Step InputScript::Read(const std::string& line) {
    std::istringstream words(line);
    // Makes a missing or malformed value throw. Reaching the end of the line alone doesn't.
    words.exceptions(std::ios::failbit);
    try {
        int32_t frame = 0;
        std::string name;
        words >> frame >> name;
        const auto verb = std::find_if(std::begin(kVerbs), std::end(kVerbs),
                                       [&](const Verb& candidate) { return name == candidate.name; });
        if (verb != std::end(kVerbs)) return {frame, verb->read(words)};
    } catch (const std::exception&) {
    }
    throw std::runtime_error("This line of the script can't be played: " + line);
}

void InputScript::NextFrame() {
    // Steps needn't be sorted by frame; those of the same frame act in the order of their lines.
    for (const Step& step : steps_) {
        if (step.frame == frame_) step.act();
    }
    ++frame_;
}

}  // namespace tarnwick::host
