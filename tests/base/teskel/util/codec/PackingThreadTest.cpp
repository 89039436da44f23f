// The save thread, the network's workers and the game pack and encipher at the same time.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "base/common/cfg/Config.h"
#include "base/teskel/util/codec/Compressor.h"
#include "base/teskel/util/codec/Encrypter.h"

namespace tarnwick::velto::teskel::util {
namespace {

Bytes Filled(int32_t length, uint8_t value) {
    Bytes bytes(length);
    std::fill(bytes.begin(), bytes.end(), value);
    return bytes;
}

TEST(PackingThreadTest, ThreadsDontDisturbEachOther) {
    common::cfg::Config::LOG_COMPRESS = false;
    std::atomic<bool> done = false;
    std::thread game([&] {
        while (!done) {
            Encrypter::SetEncryptionKey(Filled(16, 1));
            Encrypter::PushEncryptionKey(Filled(16, 2));
            Encrypter::PopEncryptionKey();
        }
    });
    std::vector<std::thread> workers;
    for (uint8_t worker = 0; worker < 3; worker++) {
        workers.emplace_back([worker] {
            for (int32_t i = 1; i < 300; i++) {
                const Bytes record = Bytes(64);
                Encrypter::Encode(record);
                EXPECT_THAT(record.Span(), testing::Each(record[0]));  // one key from end to end

                const Bytes data = Filled(i, worker);
                data[i / 2] = 99;
                EXPECT_THAT(Compressor::Expand(Compressor::Compress(data)).Span(),
                            testing::ElementsAreArray(data.Span()));
            }
        });
    }
    for (std::thread& worker : workers)
        worker.join();
    done = true;
    game.join();
    Encrypter::SetEncryptionKey(Filled(1, 0));
    common::cfg::Config::LOG_COMPRESS = true;
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
