/*
 * Checks the version numbers that stand before blocks of data. OpenRead takes the first four
 * bytes, highest first, as the version of the block, and the VersionCode reports that number until
 * the returned stream ends. Blocks may nest, so the versions form a stack above the program's own.
 */
#include "base/common/ver/VersionCode.h"

#include <gmock/gmock.h>

#include "base/teskel/util/pack/JarWriter.h"

namespace tarnwick::velto::common::ver {
namespace {

TEST(VersionCodeTest, IsTheBlocksWhileItIsRead) {
    VersionCode code(3);
    EXPECT_EQ(code, 3);
    {
        auto in = code.OpenRead(Bytes::Of({0, 0, 0, 2, 7}));
        EXPECT_EQ(code.Version(), 2);
        EXPECT_EQ(in.Read(), 7);
        {
            auto inner = code.OpenRead(Bytes::Of({0, 0, 0, 1}));
            EXPECT_EQ(code.Version(), 1);
            // The second Dispose must not take away the outer block's 2 as well.
            inner.Dispose();
            inner.Dispose();
            EXPECT_EQ(code.Version(), 2);
        }
        // Written data gets the version of the block being read, not the program's 3.
        EXPECT_THAT(code.OpenWrite().ToByteArray().Span(), testing::ElementsAre(0, 0, 0, 2));
    }
    EXPECT_EQ(code.Version(), 3);
    // Nothing is pushed here, and the next Push must still work.
    code.Pop();
    EXPECT_EQ(code.Push(1).Version(), 1);
}

TEST(VersionCodeTest, RefusesNewerData) {
    VersionCode code(3);
    try {
        code.OpenRead(Bytes::Of({0, 0, 0, 4}));
        ADD_FAILURE();
    } catch (const Exception& e) {
        EXPECT_TRUE(e.Message().EndsWith(u"データバージョン[4] > アプリバージョン[3]"));
    }
    // Two bytes cannot hold a version. Neither failure may leave one pushed.
    EXPECT_THROW(code.OpenRead(Bytes::Of({0, 0})), java::io::EOFException);
    EXPECT_EQ(code.Version(), 3);
}

TEST(VersionCodeTest, ReadsFilesOfPacks) {
    teskel::util::JarWriter files;
    files.Add(u"chip.sys", Bytes::Of({0, 0, 0, 1, 5}));
    teskel::util::JarInflater pack(files.ToByteArray());
    VersionCode code(3);
    EXPECT_EQ(code.OpenRead(pack, u"merge.sys"), nullptr);
    // The stream is a temporary, so its version is gone by the next line.
    EXPECT_EQ(code.OpenRead(pack, u"chip.sys")->Read(), 5);
    EXPECT_EQ(code.Version(), 3);
}

}  // namespace
}  // namespace tarnwick::velto::common::ver
