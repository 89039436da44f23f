// For the context's own files: whether nobody will see what is drawn now, as in most frames of a run without
// a window. Then its looks needn't be worked out.
#pragma once

#include "base/common/cfg/Config.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::velto::teskel::ui {

inline bool IsUnseen(const Graphics& g) {
    const bool isCounted = common::cfg::Config::COUNT_ENABLE || util::Log::IsLoggingDrawCall;
    return g.IsGUI() && !isCounted && host::Drawing::Current().Discards();
}

}  // namespace tarnwick::velto::teskel::ui
