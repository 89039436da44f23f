/*
 * Checks a list of touch markers of which one is shown at a time: which marker takes over, how
 * arguments distinguish markers with the same id, and what the byte record keeps. The two helpers
 * write a guide to bytes and read it back.
 */
#include "framework/ui/VfTouchGuide.h"

#include <gtest/gtest.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"

namespace tarnwick::velto::framework::ui {
namespace {

using Ints = VfTouchGuide::Ints;

Bytes BytesOf(const VfTouchGuide& guide) {
    java::io::ByteArrayOutputStream stream;
    guide.Serialize(stream);
    return stream.ToByteArray();
}

void Read(VfTouchGuide& guide, const Bytes& bytes) {
    java::io::ByteArrayInputStream stream(bytes);
    guide.Deserialize(stream);
}

TEST(VfTouchGuideTest, OnlyAPrioritizedMarkerDisplacesTheShownOne) {
    VfTouchGuide guide;
    EXPECT_EQ(guide.GetShowId(), -1);
    guide.Add(1);
    guide.Add(2);
    EXPECT_EQ(guide.GetShowId(), 1);
    guide.Add(3, nullptr, true);
    guide.Add(4, nullptr, true);
    guide.Add(5);
    // Marker 3 displaced 1, but 4 didn't displace 3, as that one has priority too. When the shown
    // marker goes, the remaining prioritized one follows, then the others from the latest to the
    // earliest: 5, 2, 1.
    for (const int32_t next : {3, 4, 5, 2, 1}) {
        EXPECT_EQ(guide.GetShowId(), next);
        guide.Remove(next);
    }
    EXPECT_TRUE(guide.GetShowArgs().IsNull());
}

TEST(VfTouchGuideTest, ArgumentsTellMarkersApart) {
    VfTouchGuide guide;
    guide.Add(1, Ints::Of({7, 8}));
    guide.Add(1, Ints::Of({7, 8}));
    guide.Add(1, Ints::Of({8}));
    // No marker has the argument 9, and the second {7, 8} was a duplicate, so two markers are
    // left.
    guide.Remove(1, 9);
    EXPECT_EQ(guide.GetList().Length(), 2);
    EXPECT_TRUE(guide.IsShow(1, 7));
    EXPECT_FALSE(guide.IsShow(1, Ints::Of({8})));
    // An array must match as a whole: {7} removes nothing, {8} removes just the marker with
    // exactly that. A single number matches a marker that has it among its arguments, which is why
    // 8 finally removes {7, 8}.
    guide.Remove(1, Ints::Of({7}));
    guide.Remove(1, Ints::Of({8}));
    EXPECT_EQ(guide.GetList().Length(), 1);
    guide.Remove(1, 8);
    EXPECT_FALSE(guide.IsExist(1));
}

TEST(VfTouchGuideTest, TheRecordKeepsWhichOneIsShown) {
    VfTouchGuide guide, loaded;
    EXPECT_TRUE(std::ranges::equal(BytesOf(guide), Bytes(12)));
    guide.Add(6, Ints::Of({9}));
    const uint8_t record[] = {0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1,                     // counters and length
                              0, 0, 0, 6, 1, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 9, 0};  // the marker
    EXPECT_TRUE(std::ranges::equal(BytesOf(guide), record));

    guide.Add(2);
    const Bytes bytes = BytesOf(guide);
    Read(loaded, bytes);
    loaded.UpdateVisibility();
    // Chosen afresh, the later marker 2 would be shown; 6 proves that the choice was loaded.
    EXPECT_TRUE(loaded.IsShow(6, 9));

    // The length starts at byte 8 with its highest byte, so 2 turns into 0x7F000002.
    bytes[8] = 0x7F;  // far more markers than there are bytes
    EXPECT_THROW(Read(loaded, bytes), Exception);
    // A failed read leaves the guide with the markers it had before.
    EXPECT_EQ(loaded.GetList().Length(), 2);
}

}  // namespace
}  // namespace tarnwick::velto::framework::ui
