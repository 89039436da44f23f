// Where things lie: scale, origin and render rectangle make the world matrix, local matrices follow it.
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/diagnostics/Log.h"

namespace tarnwick::velto::teskel::ui {

using graphics::RectangleF;

// ---- The world matrix

void Graphics::UpdateWorldMatrix() {
    // Built anew from the stored values, which drops a matrix put here by SetMatrix. A point gets
    // the origin first, then the scale, then the corner of the render rectangle: at 200 percent,
    // with an origin of 10 and a corner at 100, x = 5 lands at (5 + 10) * 2 + 100 = 130.
    worldMatrix_ = Matrix();
    worldMatrix_.PreTranslate(renderRect_.X, renderRect_.Y)
        .PreScale(scale_ / 100, scale_ / 100, 0, 0)
        .PreTranslate(originX_, originY_);
    MatricesChanged();
}

// Works out products only when they are asked for. changedMatrices_ is the lowest index whose
// product is out of date, and those below it are still good. If index 3 of five changes, only 3
// and 4 are multiplied again. After a pop it equals the size of the stack, so the loop does
// nothing and the new top's product is taken.
const Matrix& Graphics::GetScreenMatrix() const {
    if (changedMatrices_ == kNoMatrix) return screenMatrix_;
    for (size_t i = changedMatrices_; i < localMatrixStack_.size(); i++)
        localMatrixStack_[i].through.SetConcat(localMatrixStack_[i].own,
                                               i == 0 ? worldMatrix_ : localMatrixStack_[i - 1].through);
    changedMatrices_ = kNoMatrix;
    return screenMatrix_ = localMatrixStack_.empty() ? worldMatrix_ : localMatrixStack_.back().through;
}

// A render rectangle that is already set keeps its pixels, because SetRenderRect applies the scale
// when it is called. Set the scale first.
void Graphics::Scale(float percent) {
    scale_ = percent;
    UpdateWorldMatrix();
}

void Graphics::SetOrigin(float x, float y) {
    originX_ = x;
    originY_ = y;
    UpdateWorldMatrix();
}

void Graphics::PushOrigin() {
    originStack_.push_back({originX_, originY_});
}

void Graphics::PushOrigin(float x, float y, bool concat) {
    PushOrigin();
    // With concat the new origin counts from the current one; either way PopOrigin brings back the
    // old one.
    if (concat)
        SetOrigin(originX_ + x, originY_ + y);
    else
        SetOrigin(x, y);
}

void Graphics::PopOrigin() {
    host::Point origin;
    if (TakeTop(originStack_, origin)) SetOrigin(origin.x, origin.y);
}

void Graphics::SetRenderRect(int32_t x, int32_t y, int32_t width, int32_t height) {
    const auto scaled = [this](int32_t value) {
        return static_cast<float>(ToInt(static_cast<float>(value) * scale_ / 100 + 0.01f));
    };
    // Stored in pixels of the target, whole and already scaled: 30 at 150 percent becomes 45.
    // UpdateWorldMatrix therefore applies this corner outside the scale.
    renderRect_ = {scaled(x), scaled(y), scaled(width), scaled(height)};
    SetOrigin(0, 0);
    // ClearClip reads renderRect_, so it has to follow the new value.
    ClearClip();
}

void Graphics::ClearRenderRect() {
    // The whole target in its own pixels, so the scale is not applied.
    renderRect_ = {0, 0, static_cast<float>(width_), static_cast<float>(height_)};
    SetOrigin(0, 0);
    ClearClip();
}

void Graphics::Screen(int32_t width, int32_t height) {
    constexpr int32_t kScreenSize = 1024;  // taken for the screen's, whatever it is
    const int32_t targetWidth = render_ ? width_ : kScreenSize;
    const int32_t targetHeight = render_ ? height_ : kScreenSize;

    // A plain matrix makes the fill below start at the target's corner, whatever scale and origin
    // are. SetRenderRect at the end builds the proper one again.
    worldMatrix_ = Matrix();
    MatricesChanged();
    // Black at about half strength, so that what was drawn before shows through darkened.
    SetRenderMode(OP_ADD, 128, 127);
    SetColor(BLACK);
    FillRect(0, 0, static_cast<float>(targetWidth), static_cast<float>(targetHeight));
    SetRenderMode();
    // Centres the area: a width of 800 in a target of 1024 starts at 112.
    SetRenderRect((targetWidth - width) / 2, (targetHeight - height) / 2, width, height);
}

// ---- Local matrices

void Graphics::PushMatrix(const Matrix& matrix) {
    // The product is left blank until GetScreenMatrix fills it in.
    localMatrixStack_.push_back({matrix, {}});
    MatricesChanged(localMatrixStack_.size() - 1);
}

void Graphics::PopMatrix() {
    if (localMatrixStack_.empty()) {
        util::Log::Info(u"PopMatrix の呼び出し回数が PushMatrix を超えています");
        return;
    }
    RemoveMatrix(static_cast<int32_t>(localMatrixStack_.size()) - 1);
}

// Without local matrices this replaces the world matrix itself, and only until Scale, SetOrigin or
// SetRenderRect builds it again. Otherwise it replaces the top matrix alone, which is also what
// GetMatrix returns, not the product.
void Graphics::SetMatrix(const Matrix& matrix) {
    if (localMatrixStack_.empty()) {
        worldMatrix_ = matrix;
        MatricesChanged();
    } else {
        localMatrixStack_.back().own = matrix;
        MatricesChanged(localMatrixStack_.size() - 1);
    }
}

Matrix Graphics::GetMatrix() const {
    return localMatrixStack_.empty() ? worldMatrix_ : localMatrixStack_.back().own;
}

void Graphics::InsertMatrix(int32_t index, const Matrix& matrix) {
    // An index equal to the size is allowed and appends; RemoveMatrix does not accept it.
    if (index < 0 || index > static_cast<int32_t>(localMatrixStack_.size()))
        ThrowIndexOutOfRange(index, static_cast<int64_t>(localMatrixStack_.size()));
    localMatrixStack_.insert(localMatrixStack_.begin() + index, {matrix, {}});
    MatricesChanged(static_cast<size_t>(index));
}

void Graphics::RemoveMatrix(int32_t index) {
    if (index < 0 || index >= static_cast<int32_t>(localMatrixStack_.size()))
        ThrowIndexOutOfRange(index, static_cast<int64_t>(localMatrixStack_.size()));
    localMatrixStack_.erase(localMatrixStack_.begin() + index);
    MatricesChanged(static_cast<size_t>(index));
}

void Graphics::ClearLocalMatrix() {
    localMatrixStack_.clear();
    MatricesChanged();
}

// The product of the local matrices alone, without the world matrix.
Matrix Graphics::GetLocalMatrix() const {
    Matrix product;
    for (const LocalMatrix& matrix : localMatrixStack_)
        product.PreConcat(matrix.own);
    return product;
}

// ---- Local coordinate systems

void Graphics::BeginLocalCoordination(const type::PointF& at) {
    // The position goes in front of the matrices pushed since the innermost open system began, so
    // they turn and scale about it. With two matrices and no open system it goes to 0 and {0, 3}
    // is noted; after one more push, a nested system goes to 3 and notes {3, 5}.
    const size_t index = localCoordinates_.empty() ? 0 : localCoordinates_.back().begin;
    InsertMatrix(static_cast<int32_t>(index), Matrix::Translate(at.X, at.Y));
    localCoordinates_.push_back({index, localMatrixStack_.size()});
}

void Graphics::BeginLocalCoordination(float& x, float& y) {
    // Without local matrices x and y keep their values and the caller draws there directly.
    // Otherwise they become 0, because the matrix now holds the position and it would count twice.
    if (!CheckLocalMatrix()) return;
    BeginLocalCoordination({x, y});
    x = y = 0;
}

void Graphics::BeginLocalCoordination(float& x) {
    float y = 0;
    BeginLocalCoordination(x, y);
}

void Graphics::BeginLocalCoordination(int32_t& x, int32_t& y) {
    // The stencil is brought up to date even when there is no local matrix; the float overload
    // does not do this.
    UpdateGLClip();
    if (!CheckLocalMatrix()) return;
    BeginLocalCoordination({static_cast<float>(x), static_cast<float>(y)});
    x = y = 0;
}

void Graphics::BeginLocalCoordination(int32_t& x) {
    int32_t y = 0;
    BeginLocalCoordination(x, y);
}

void Graphics::EndLocalCoordination() {
    if (localCoordinates_.empty()) return;
    const size_t index = localCoordinates_.back().index;
    localCoordinates_.pop_back();
    // The local matrices may have been cleared in the meantime, and then there is nothing left to
    // remove.
    if (index < localMatrixStack_.size()) RemoveMatrix(static_cast<int32_t>(index));
}

// ---- The position of a primitive, as part of the matrices

bool Graphics::BeginRenderMatrix(float& x, float& y) {
    if (!CheckLocalMatrix()) return false;
    const bool moves = x != 0 || y != 0;
    // Noted even when nothing moves, so that each EndRenderMatrix finds the entry of its own
    // begin.
    renderMatrixEnable_.push_back(moves);
    if (!moves) return true;

    if (CheckLocalCoordinate()) {
        BeginLocalCoordination({x, y});
    } else {
        // Moving the world matrix puts the position outside all local matrices, so they work about
        // the primitive's own corner. Inside a local system the position goes in as a matrix
        // instead, behind those of the outer systems.
        backupWorldMatrix_.push_back(worldMatrix_);
        worldMatrix_.PreTranslate(x, y);
        MatricesChanged();
    }
    x = y = 0;
    return true;
}

void Graphics::EndRenderMatrix() {
    // Local matrices were there at the begin exactly when they are now.
    if (!CheckLocalMatrix() || renderMatrixEnable_.empty()) return;
    const bool moved = renderMatrixEnable_.back();
    renderMatrixEnable_.pop_back();
    if (!moved) return;

    if (CheckLocalCoordinate()) {
        EndLocalCoordination();
    } else {
        // The saved copy is put back; moving by -x and -y could leave rounding errors that add up.
        worldMatrix_ = backupWorldMatrix_.back();
        backupWorldMatrix_.pop_back();
        MatricesChanged();
    }
}

// ---- Stretch areas

std::optional<Graphics::StretchArea> Graphics::stretchArea_;

const Graphics::StretchArea* Graphics::GetStretchArea() {
    return stretchArea_ ? &*stretchArea_ : nullptr;
}

// Lets the caller lay out in widthMin units and squeezes the result into the real width. For a
// width of 60 and a minimum of 100 the scale is 0.6, and the caller goes on with x = 0 and width =
// 100. If there is room enough, nothing is opened.
void Graphics::BeginStretchArea(int32_t& x, int32_t& width, int32_t widthMin) {
    if (width >= widthMin) return;
    const float scale = static_cast<float>(width) / static_cast<float>(widthMin);
    // Keeps the caller's x and width, which are overwritten below. There is one slot for all
    // contexts, so areas cannot be nested.
    stretchArea_ = StretchArea{x, width, widthMin, scale};
    PushMatrix(Matrix::Scale(scale, 1, 0, 0));
    // Follows the push of the scale: it needs a local matrix to take effect, and it puts x in
    // front of the scale, so x itself is not squeezed.
    BeginLocalCoordination(x);
    width = widthMin;
}

void Graphics::EndStretchArea() {
    if (!stretchArea_) return;
    // Undone in reverse order. PopMatrix takes the top one, so matrices pushed inside the area
    // must be gone by now.
    EndLocalCoordination();
    PopMatrix();
    stretchArea_.reset();
}

// ---- Points of the target

RectangleF Graphics::GetTransRect(const RectangleF& rect) const {
    // Only two opposite corners are mapped, so the result describes the area as long as the matrix
    // does not turn it. GetTransRectGL maps all four.
    RectangleF mapped = rect;
    const Matrix& matrix = GetScreenMatrix();
    matrix.MapPoints(mapped.left, mapped.top);
    matrix.MapPoints(mapped.right, mapped.bottom);
    return mapped;
}

type::PointF Graphics::GetTransPoint(float x, float y) const {
    GetScreenMatrix().MapPoints(x, y);
    return {x, y};
}

host::Point Graphics::GetTransPointGL(float x, float y) const {
    GetScreenMatrix().MapPoints(x, y);
    return {x, FlipY(y)};
}

Graphics::Corners Graphics::GetTransRectGL(const RectangleF& rect) const {
    const Matrix& matrix = GetScreenMatrix();
    const auto map = [&](float x, float y) {
        matrix.MapPoints(x, y);
        return host::Point{x, FlipY(y)};
    };
    // The corners go round the rectangle from the top left, each with its y flipped.
    return {map(rect.left, rect.top), map(rect.right, rect.top), map(rect.right, rect.bottom),
            map(rect.left, rect.bottom)};
}

RectangleF Graphics::GetTransRectGUI(const RectangleF& rect) const {
    // UpdateGUIGroup opens the device's group at the clip region, and positions in a group count
    // from its corner. A left edge at 130 in a region that starts at 100 becomes 30.
    const RectangleF mapped = GetTransRect(rect), group = clip_.region;
    return {mapped.left - group.left, mapped.top - group.top, mapped.right - group.left,
            mapped.bottom - group.top};
}

type::PointF Graphics::GetTransPointGUI(float x, float y) const {
    const type::PointF point = GetTransPoint(x, y);
    return {point.X - static_cast<float>(clip_.region.left), point.Y - static_cast<float>(clip_.region.top)};
}

}  // namespace tarnwick::velto::teskel::ui
