#include "base/teskel/util/codec/IntentUtil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"

namespace tarnwick::velto::teskel::util {
namespace {

using common::cfg::Config;

class IntentUtilTest : public testing::Test {
protected:
    void SetUp() override { Config::INTENT_KEY = u"1f2e3d4c,5b6a7988,97a6b5c4"; }
    void TearDown() override { Config::INTENT_KEY = nullptr; }
};

TEST_F(IntentUtilTest, UnpacksWhatWasPacked) {
    for (const Bytes& data : {Bytes(0), Bytes(1), Bytes::Of({7, 7, 8, 0, 255})}) {
        const String packed = IntentUtil::PackSendData(data)->Get();
        EXPECT_THAT(IntentUtil::UnpackReceivedData(packed).Span(), testing::ElementsAreArray(data.Span()));
    }
}

TEST_F(IntentUtilTest, RefusesWhatWasChanged) {
    const String packed = IntentUtil::PackSendData(Bytes::Of({1, 2, 3}))->Get();
    for (size_t i = 0; i < packed.View().size() - 2; i++) {
        std::u16string changed(packed.View());
        changed[i] = changed[i] == u'A' ? u'B' : u'A';
        EXPECT_THROW(IntentUtil::UnpackReceivedData(String(changed)), Exception) << i;
    }
    EXPECT_THROW(IntentUtil::UnpackReceivedData(u"no Base64!"), NullReferenceException);
    EXPECT_THROW(IntentUtil::UnpackReceivedData(u"AAAA"), IndexOutOfRangeException);
}

TEST_F(IntentUtilTest, DoesNothingWithoutAKey) {
    const String packed = IntentUtil::PackSendData(Bytes(3))->Get();
    Config::INTENT_KEY = nullptr;
    EXPECT_THROW(IntentUtil::PackSendData(Bytes(3)), InvalidOperationException);
    EXPECT_THROW(IntentUtil::UnpackReceivedData(packed), InvalidOperationException);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
