/*
 * Gives an application a display without a window, on an OpenGL context that has no surface.
 * Display::OpenHeadless sets the screen size and makes the display, which installs a Drawing for
 * as long as it lives. The define has to stand before the EGL headers, which might otherwise pull
 * in those of X11.
 */
#define EGL_NO_X11
#include <EGL/egl.h>
#include <EGL/eglext.h>

#include <array>
#include <stdexcept>

#include "host/drawing/Screen.h"
#include "host/headless/SparingDrawing.h"
#include "host/loop/Application.h"
#include "host/opengl/OpenGlDrawing.h"

namespace tarnwick::host {
namespace {

// A context without any surface: all drawing goes to pictures in memory, with real pixels.
class SurfacelessContext {
public:
    SurfacelessContext() {
        // Mesa's surfaceless platform needs no window system, so this works where no desktop is
        // running.
        display_ = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (!eglInitialize(display_, nullptr, nullptr)) throw std::runtime_error("no display in memory");
        constexpr std::array<EGLint, 7> kWish{EGL_CONTEXT_MAJOR_VERSION,
                                              3,
                                              EGL_CONTEXT_MINOR_VERSION,
                                              1,
                                              EGL_CONTEXT_OPENGL_PROFILE_MASK,
                                              EGL_CONTEXT_OPENGL_CORE_PROFILE_BIT,
                                              EGL_NONE};
        // The bound API decides what eglCreateContext makes, and without this call that would be
        // OpenGL ES.
        eglBindAPI(EGL_OPENGL_API);
        context_ = eglCreateContext(display_, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, kWish.data());
        // Without a context, the next call would succeed, too.
        if (context_ && eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_)) return;
        throw std::runtime_error("no OpenGL 3.1");
    }

    ~SurfacelessContext() {
        // A context that is still current would only be marked for deletion, so it is let go
        // first.
        eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(display_, context_);  // the driver stays loaded, for the next context
    }

    SurfacelessContext(const SurfacelessContext&) = delete;
    SurfacelessContext& operator=(const SurfacelessContext&) = delete;

private:
    EGLDisplay display_ = EGL_NO_DISPLAY;
    EGLContext context_ = EGL_NO_CONTEXT;
};

// With Pictures::Wanted, all drawing goes through the SparingDrawing, which holds frames back
// until WantPicture asks for one. Otherwise the real drawing is installed directly, and
// WantPicture and Hide change nothing that is drawn.
class HeadlessDisplay : public Display {
public:
    explicit HeadlessDisplay(Pictures pictures) {
        Drawing::Install(pictures == Pictures::Wanted ? static_cast<Drawing*>(&sparing_) : drawing_.get());
    }
    // Runs before the members are destroyed, so the installed pointer never outlives the drawing
    // it points to.
    ~HeadlessDisplay() override { Drawing::Install(nullptr); }

    News Poll() override { return {}; }
    void WantPicture() override { sparing_.WantNextFrame(); }
    void Present() override {}
    void Hide() override { sparing_.ForgetRenders(); }

private:
    // The order of these three matters. The context must be current before OpenGlDrawing is made
    // and must still exist when that is destroyed, and sparing_ refers to *drawing_.
    SurfacelessContext context_;
    std::unique_ptr<OpenGlDrawing> drawing_ = OpenGlDrawing::Make();
    SparingDrawing sparing_{*drawing_};
};

}  // namespace

std::unique_ptr<Display> Display::OpenHeadless(int32_t width, int32_t height, Pictures pictures) {
    Screen::SetSize(width, height);
    return std::make_unique<HeadlessDisplay>(pictures);
}

}  // namespace tarnwick::host
