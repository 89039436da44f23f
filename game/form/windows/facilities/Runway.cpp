// The information on runway_, or on chipArea_ before one is built.
#include "game/map/RunWay.h"
#include "base/teskel/ui/image/Image.h"
#include "game/data/facilities/ChipArea.h"
#include "game/form/windows/shared/Facilities.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::runway_info {
namespace {

// Without a runway, the caller must have set chipArea_. With one, chipArea_ is taken from the
// runway, so the drawing code can read name, upkeep and text from it in both cases.
void Prepare(SubForm& w) {
    if (!w.runway_) return w.chipArea_->CreatePreview();
    w.chipArea_ = &w.runway_->Area();
    w.chipArea_->tmpImage_ = w.chipArea_->CreateImage(w.runway_->pattern_);
}

void Update(SubForm& w) {
    if (Selects() || Soft::MODORU) w.Close();
}

// Only the image that Prepare made for a runway is disposed of here; an area's preview_ is left
// alone. The field is already null when the image goes.
void Finish(SubForm& w) {
    if (const auto image = std::exchange(w.chipArea_->tmpImage_, nullptr)) image->Dispose();
}

void DrawPicture(const SubForm& w, Graphics& g, const WindowInfo& window) {
    // The room ends 47 above the area's bottom (3 - 50), which leaves ten pixels before the
    // figures, drawn at 37 above it.
    const velto::teskel::type::Rect room(window.Box.Left, window.Box.Top + 3, window.Box.Width(),
                                         window.Area.Bottom() - window.Box.Top - 50);
    const auto inside = pushed::Clip(g, room.X, room.Y, room.Width, room.Height);
    if (const auto& image = w.runway_ ? w.chipArea_->tmpImage_ : w.chipArea_->preview_)
        DrawPreview(g, image, room.Center(), 50);
}

void DrawFigures(const SubForm& w, Graphics& g, const WindowInfo& window) {
    const int32_t y = window.Area.Bottom() - 37, right = window.Area.Right();
    DrawCaption(g, u"景色", window.Area.X, y);
    DrawCaption(g, u"着陸料ボーナス", right - 30, y, kFromRight);
    // Before a runway is built, the captions stand without values.
    if (!w.runway_) return;
    ui::GUtil::DrawNumImage(g, R::Com::Num21(), w.runway_->mood_, window.Area.X + 50, y - 1, 0, kFromRight);
    const int32_t bonus = w.runway_->GetLandingFeeBonus();
    // A bonus of 5 reads +5% in blue, 0 reads +0% in plain ink, and -5 brings its own sign.
    g.DrawString((bonus < 0 ? String::Of(bonus) : u"+" + String::Of(bonus)) + u"%", right, y, kFromRight,
                 bonus > 0 ? Graphics::BLUE : kInk);
}

void Draw(const SubForm& w, Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, u"滑走路情報", {.taller = -26});
    DrawNameAndUpkeep(g, window, w.runway_ ? w.runway_->GetName() : w.chipArea_->name_, w.chipArea_->upkeep_);
    DrawPicture(w, g, window);
    {
        const auto small = pushed::FontSize(g, kRowFont);
        DrawFigures(w, g, window);
        DrawExplanation(g, w.chipArea_->explain_, window.Box.Left + 8, window.Area.Bottom() - 20,
                        window.Box.Width() - 16, 24);
    }
    DrawFooterCommand(w, g, window, u"閉じる");
}

}  // namespace

extern constexpr WindowKind kWindow{.prepare = Prepare, .update = Update, .draw = Draw, .finish = Finish};

}  // namespace tarnwick::form::runway_info
