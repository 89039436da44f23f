/*
 * Three workers each make, use and drop 100 images from one shared PNG while the UI thread keeps
 * running posted UI methods and sweeping expired images, so that creation, use and cleanup
 * overlap.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <vector>

#include "base/java/lang/JThread.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/image/Image.h"
#include "host/drawing/PictureFile.h"

namespace tarnwick::velto::teskel::ui {
namespace {

TEST(ImageThreadTest, WorkersMakeAndDropImagesWhileTheUiThreadSweeps) {
    constexpr int32_t kWorkers = 3, kRounds = 100;
    IApplication::SetUiThread();
    const Bytes png =
        Bytes::Of(std::span<const uint8_t>(host::WritePng({8, 8, std::vector<int32_t>(64, -1)})));
    Image::SetSourceImageValidateFrames(1);
    std::atomic<int32_t> finished = 0;
    std::vector<java::lang::JThread> workers;
    for (int32_t i = 0; i < kWorkers; i++) {
        workers.emplace_back([&] {
            for (int32_t round = 0; round < kRounds; round++) {
                const Ref<Image> image = New<Image>(png);
                image->Use();
                EXPECT_EQ(image->GetARGBPixel(7, 7), -1);
            }
            finished++;
        });
        workers.back().Start();
    }
    // The sweep must run while the workers do, so the loop ends only once all three have counted
    // themselves in `finished`.
    while (finished < kWorkers) {
        IApplication::ExecuteUIMethods();
        Image::UnuseExpirationImages();
    }
    host::Thread::JoinAll();
    // Runs what the workers may have posted after the loop's last pass.
    IApplication::ExecuteUIMethods();
    Image::SetSourceImageValidateFrames(0);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
