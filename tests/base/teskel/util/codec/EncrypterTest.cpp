#include "base/teskel/util/codec/Encrypter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::util {
namespace {

using testing::Each;
using testing::ElementsAre;

// What the current key makes of zeros: the key itself.
uint8_t CurrentKey() {
    const Bytes zero(1);
    Encrypter::Encode(zero);
    return zero[0];
}

class EncrypterTest : public testing::Test {
protected:
    void TearDown() override {
        Encrypter::SetEncryptionKey(Bytes::Of({0}));
        Encrypter::BackupKey();
    }
};

TEST_F(EncrypterTest, KeyRepeatsOverTheData) {
    const Bytes data(8);
    const Bytes key = Bytes::Of({1, 2, 4});
    Encrypter::Encode(data, key);
    EXPECT_THAT(data.Span(), ElementsAre(1, 2, 4, 1, 2, 4, 1, 2));
    Encrypter::Decode(data, key);
    EXPECT_THAT(data.Span(), Each(0));
    Encrypter::Encode(data, Array<int8_t>::Of({-1}));
    EXPECT_THAT(data.Span(), Each(0xFF));
}

TEST_F(EncrypterTest, CurrentKey) {
    EXPECT_EQ(CurrentKey(), 0);
    Encrypter::RestoreKey();
    Encrypter::PopEncryptionKey();
    EXPECT_EQ(CurrentKey(), 0);

    Encrypter::SetEncryptionKey(Bytes::Of({1}));
    Encrypter::PushEncryptionKey(Bytes::Of({2}));
    Encrypter::BackupKey();
    Encrypter::PushEncryptionKey(Bytes::Of({3}));
    EXPECT_EQ(CurrentKey(), 3);
    Encrypter::PopEncryptionKey();
    EXPECT_EQ(CurrentKey(), 2);
    Encrypter::PopEncryptionKey();
    EXPECT_EQ(CurrentKey(), 1);
    Encrypter::RestoreKey();
    EXPECT_EQ(CurrentKey(), 2);

    Encrypter::PushEncryptionKey(Bytes::Of({4}));
    Encrypter::SetEncryptionKey(Bytes::Of({5}));
    Encrypter::PopEncryptionKey();  // nothing is left to return to
    EXPECT_EQ(CurrentKey(), 5);
}

TEST_F(EncrypterTest, BytesAreSharedAndSignedBytesCopied) {
    const Bytes key = Bytes::Of({1});
    Encrypter::SetEncryptionKey(key);
    key[0] = 9;
    EXPECT_EQ(CurrentKey(), 9);
    const auto signedKey = Array<int8_t>::Of({1});
    Encrypter::SetEncryptionKey(signedKey);
    signedKey[0] = 9;
    EXPECT_EQ(CurrentKey(), 1);
}

TEST_F(EncrypterTest, RefusesKeysWithoutBytes) {
    Encrypter::SetEncryptionKey(Bytes::Of({7}));
    Encrypter::PushEncryptionKey(Bytes::Of({8}));
    EXPECT_THROW(Encrypter::SetEncryptionKey(Bytes(0)), ArgumentException);
    EXPECT_THROW(Encrypter::PushEncryptionKey(Bytes(0)), ArgumentException);
    EXPECT_THROW(Encrypter::Encode(Bytes(1), Bytes(0)), ArgumentException);
    EXPECT_EQ(CurrentKey(), 8);
    Encrypter::PopEncryptionKey();  // the refused key took no place among the pushed ones
    EXPECT_EQ(CurrentKey(), 7);
}

TEST_F(EncrypterTest, ParsesKeys) {
    EXPECT_THAT(Encrypter::ParseKey(u"12345678,FF\n").Span(),
                ElementsAre(0x78, 0x56, 0x34, 0x12, 0xFF, 0, 0, 0));
    EXPECT_THROW(Encrypter::ParseKey(u"12,"), FormatException);
    EXPECT_THROW(Encrypter::ParseKey(u"123456789"), OverflowException);
}

TEST_F(EncrypterTest, TheContentMayBringAKey) {
    const TemporaryFolder content;
    host::Assets::SetFolder(content);
    EXPECT_FALSE(Encrypter::LoadKey());
    EXPECT_EQ(CurrentKey(), 0);
    host::Files::Write(content / "Data/encrypt_key.inf", host::Bytes{'4', '1', ',', '1', '\n'});
    host::Assets::SetFolder(content);  // its list of files is read anew
    EXPECT_TRUE(Encrypter::LoadKey());
    EXPECT_EQ(CurrentKey(), 0x41);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
