// Keeps the player waiting while a worker talks to the network, with a turning mark over the forms below.
// Then it leaves, and a second routine takes the results on the UI thread.
//
//     Push(New<HttpForm>([](HttpForm&, ResultData& r) { r.Add(u"rank", Fetch()); },
//                        [](HttpForm&, ResultData& r) { Show(r.Get(u"rank")); }));
#pragma once

#include <atomic>

#include "framework/form/VfFormBase.h"

namespace tarnwick::velto::framework::system::form {

class HttpForm : public framework::form::VfFormBase {
public:
    static constexpr int32_t THSTATE_NONE = 0, THSTATE_RUN = 1, THSTATE_SUCCESS = 2, THSTATE_FAILURE = 3;

    // What the first routine gives to the second, by name and in the order in which it was added.
    class ResultData {
    public:
        void Add(const String& key, const Value& value);
        Value Get(const String& key) const;  // none when it is missing
        bool HasKey(const String& key) const;
        auto begin() const { return data_.begin(); }
        auto end() const { return data_.end(); }

        bool Succeed = false;
        std::exception_ptr Exception;
        String Error;  // for the player

    private:
        std::vector<std::pair<String, Value>> data_;
    };
    using HttpMethod = std::function<void(HttpForm&, ResultData&)>;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override { return u"HttpForm"; }

    // Either may be null.
    explicit HttpForm(HttpMethod connectMethod = nullptr, HttpMethod resultMethod = nullptr);
    void SetConnectMethod(HttpMethod method) { connectMethod_ = std::move(method); }
    void SetResultMethod(HttpMethod method) { resultMethod_ = std::move(method); }

    // It tells the player about an error itself, and the second routine isn't called.
    bool ProcessError = true;

    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    static void DrawConnect(Graphics& g);

protected:
    virtual void ShowError(const String& text);

private:
    void Run();

    HttpMethod connectMethod_, resultMethod_;
    ResultData resultData_;
    std::atomic<int32_t> threadState_ = THSTATE_NONE;  // hands the results over
};

}  // namespace tarnwick::velto::framework::system::form
