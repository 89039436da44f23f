// The parts of a text entry (FepPanel): its question, its line of text and its two buttons. They only carry
// their texts: the entry is laid out by whoever shows it, so their places and sizes change nothing.
#pragma once

#include "base/Ref.h"

namespace tarnwick::velto::teskel::panel {

class Component : public Object {
public:
    virtual int32_t GetWidth() const { return 240; }
    int32_t GetHeight() const { return 12; }
    void SetLocation(int32_t /*x*/, int32_t /*y*/) {}
};

class Label : public Component {
public:
    Label() = default;
    explicit Label(const String& text);  // it is translated
    const String& GetText() const { return text_; }
    void SetText(const String& /*text*/) {}

private:
    String text_ = u"";
};

class TextBox : public Component {
public:
    static constexpr int32_t NUMBER = 0, ALPHA = 1, KANA = 2;  // what is typed
    static constexpr int32_t DISPLAY_ANY = 0, DISPLAY_PASSWORD = 0;

    // The text loses the backspaces that mark it as the player's own. It takes KANA until told otherwise.
    TextBox(const String& text, int32_t columns, int32_t rows, int32_t mode);
    void SetInputMode(int32_t mode) { mode_ = mode; }
    void SetMaxLength(int32_t length) { maxLength_ = length; }
    const String& GetText() const { return text_; }

    String text_;
    int32_t columns_;
    int32_t mode_ = KANA;
    int32_t maxLength_ = 0;
};

class Button : public Component {
public:
    explicit Button(const String& text);  // it is translated, as the caption of a soft key
    int32_t GetWidth() const override { return 60; }
    const String& GetLabel() const { return label_; }
    void SetEnabled(bool /*enabled*/) {}

private:
    String label_;
};

}  // namespace tarnwick::velto::teskel::panel
