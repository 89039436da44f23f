// Takes pictures of the paused game in several sizes, for the stores' pages and for sharing. It goes on by
// itself from frame to frame. Afterwards the game stays paused, and the screen in the last shape, until
// Resume. UI thread only.
#pragma once

#include <functional>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/type/Size.h"

namespace tarnwick::velto::teskel::surface {
class SurfaceBase;
}
namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::velto::teskel::form {

class ScreenCapture {
public:
    using OnCaptureCompleted = std::function<void(const std::vector<String>& savedNames)>;  // may be null

    // One picture for each "WIDTH:HEIGHT,SUFFIX" of the table; without a size, of the view as it is. An empty
    // table is the usual one for this screen. Capture asks for the right to save them, Capture2 needs it.
    static void Capture(const Ref<surface::SurfaceBase>& view, const std::vector<String>& captureTables,
                        const OnCaptureCompleted& method, bool saveToTmpDirectory, bool fullscreen);
    static void Capture2(const Ref<surface::SurfaceBase>& view, const std::vector<String>& captureTables,
                         const OnCaptureCompleted& method, bool saveToTmpDirectory, bool fullscreen);

    // True from the first picture until Resume or the end of the application. Meanwhile, what is only for
    // developers is hidden.
    static bool IsCapturing() { return capturing_; }
    static void Reset() { capturing_ = false; }
    static void Resume();  // the game goes on, in its usual shape

private:
    struct Order {
        Ref<surface::SurfaceBase> view;
        std::vector<String> table;
        OnCaptureCompleted onCompleted;
        bool temporary = false;
    };
    enum class Stage { Shape, Shoot, Collect };
    struct Entry {
        type::Size size;  // 0 by 0: that of the view
        String suffix;
    };

    static void Start(Order order);
    explicit ScreenCapture(Order order);
    Entry CurrentEntry() const;
    bool Step();
    bool Collect();
    void Fit(Ref<ui::Image>& image, const type::Size& size) const;
    void Save(const ui::Image& image, const String& suffix);

    static inline bool capturing_ = false;
    static inline int32_t captureCount_ = 0;  // numbers the temporary files

    Order order_;
    size_t done_ = 0;  // entries of the table
    Stage stage_ = Stage::Shape;
    int32_t stageFrame_;
    std::string shotPath_;
    std::vector<String> savedNames_;
};

}  // namespace tarnwick::velto::teskel::form
