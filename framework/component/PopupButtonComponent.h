// A row of picture buttons that rise one after the other from the lower edge of the component, and sink again
// when it is closed. A strip (SwipeComponent) holds them while they can be seen.
#pragma once

#include "base/teskel/ui/text/TextContents.h"
#include "framework/component/SwipeComponent.h"

namespace tarnwick::velto::framework::component {

class PopupButtonComponent : public ComponentBase {
public:
    using Graphics = teskel::ui::Graphics;

    // ---- The looks of buttons, registered once for the whole run
    struct ButtonModel {
        int32_t Id;
        teskel::ui::TextContents Text;
        int32_t Image;
    };
    static int32_t Regist(const teskel::ui::TextContents& text, int32_t image);

    class Button {
    public:
        Button(PopupButtonComponent& parent, int32_t id) : Id(id), parent_(parent) {}

        int32_t Id;                    // of its model; an id without a model is the frame itself
        int32_t Frame = 0, Value = 0;  // for the owner's use
        const ButtonModel* Model() const;
        int32_t Image() const { return Model() ? Model()->Image : Id; }
        bool Enable() const { return enable_; }
        void SetEnable(bool enable);

    private:
        PopupButtonComponent& parent_;
        bool enable_ = true;
    };

    explicit PopupButtonComponent(String name, tarnwick::Value option = {});

    Ref<Button> Add(int32_t id);
    void Clear();
    const std::vector<Ref<Button>>& Buttons() const { return buttons_; }
    int32_t Count() const { return static_cast<int32_t>(buttons_.size()); }
    teskel::type::Point TextOffset{8, 7};

    // ---- Opening and closing; with `skip` at once
    enum class States : int32_t { Hide, Open, Close, Show };
    static constexpr int64_t OPEN_TIME = 650, SHIFT_TIME = 50;  // milliseconds: for a button, and between two
    void Open(bool skip = false);
    void Close(bool skip = false);
    States State() const;
    bool AutoClose = false;  // by a touch beside the buttons

    int32_t DecidedIndex = -1;
    Ref<Button> DecidedButton() const;  // null without one
    void CancelDecide() { DecidedIndex = -1; }

    static inline int32_t TOUCH_BACK = -1;

protected:
    // Draws over the button's picture and caption.
    virtual void OnItemRender(Graphics&, int32_t /*x*/, int32_t /*y*/, int32_t /*width*/, int32_t /*height*/,
                              Button&) {}
    virtual bool OnDecided(Button&) { return false; }  // true closes the row

    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnDispose() override { swipeBox_ = nullptr; }

private:
    friend void CreateTouchKinds();
    void CallOnTouchBack(const teskel::surface::TouchEvent& e);

    int64_t WholeTime() const { return Count() * SHIFT_TIME + OPEN_TIME; }
    void Turn(bool open);
    void MakeStrip(int32_t margin, bool scrolls);
    void DropStrip();
    void RaiseButtons();
    void ItemRender(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, Button& button);
    bool OnSwipeDecided(int32_t index);

    static inline std::vector<ButtonModel> buttonModels_;

    std::vector<Ref<Button>> buttons_;
    Ref<SwipeComponent> swipeBox_;
    bool open_ = false;
    int64_t openTime_ = 0;  // runs backwards while it closes
    int64_t lastTime_ = 0;
};

}  // namespace tarnwick::velto::framework::component
