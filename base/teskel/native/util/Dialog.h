// The device's own windows in the editor build, where there is no device: a program of the developer's shows
// them, the one that also previews web pages (Device::WebPreview).
//
//     PROGRAM X,Y dialog 3 確認 ゲームを終了します はい,いいえ
//
// X,Y is where the window belongs. The answer is what it has printed when it ends: pieces with blanks between
// them, each percent-encoded, a zero byte for one that is null, and only that for no answer. The game stands
// still meanwhile.
#pragma once

#include <functional>
#include <vector>

#include "base/Array.h"
#include "base/Value.h"

namespace tarnwick::velto::teskel::native::util {

class Dialog {
public:
    using OnClosed = std::function<void(const Array<String>&)>;

    // The kind of window and what it needs; null arguments are left out. Null without an answer, and outside
    // the editor.
    static Array<String> ShowTeskelDialog(const std::vector<Value>& arguments);
    static Array<String> ShowTeskelDialog(const OnClosed& onClosed, const std::vector<Value>& arguments);
};

}  // namespace tarnwick::velto::teskel::native::util
