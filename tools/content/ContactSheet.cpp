/*
 * Lays pictures out in rows, each with its name beneath. Add settles the place of a picture at
 * once; the size of the sheet follows from all the places, so Draw works it out and paints a new
 * sheet at each call.
 */
#include "tools/content/ContactSheet.h"

#include <algorithm>

namespace tarnwick::content {

void ContactSheet::Add(const std::string& name, const Canvas& picture) {
    const int32_t nameWidth = static_cast<int32_t>(name.size()) * Canvas::kLetterWidth;
    const int32_t width = std::max(picture.Width(), nameWidth);
    // A picture wider than the sheet still goes at the start of a row, without an empty row before
    // it, and Draw widens the sheet for it.
    if (x_ > kGap && x_ + width > kWidth) {
        x_ = kGap;
        y_ += rowHeight_;
        rowHeight_ = 0;
    }
    entries_.push_back({name, picture, x_, y_});
    x_ += width + kGap;
    rowHeight_ = std::max(rowHeight_, picture.Height() + Canvas::kLetterHeight + 2 * kGap);
}

Canvas ContactSheet::Draw() const {
    constexpr Argb kGround = 0xFF8FA58A, kLetters = 0xFF3A2A35;
    int32_t right = kWidth;
    for (const Entry& entry : entries_)
        right = std::max(right, entry.x + entry.picture.Width() + kGap);
    Canvas sheet(right, y_ + rowHeight_ + kGap);
    sheet.Rect({0, 0, sheet.Width(), sheet.Height()}, kGround);
    for (const Entry& entry : entries_) {
        const Canvas& picture = entry.picture;
        sheet.Copy(entry.x, entry.y, picture, {0, 0, picture.Width(), picture.Height()});
        sheet.Text(entry.x, entry.y + picture.Height() + 2, kLetters, entry.name);
    }
    return sheet;
}

}  // namespace tarnwick::content
