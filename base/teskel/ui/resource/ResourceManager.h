// One resource folder with everything in it: images, sprite sets and sounds, each by its number from the
// folder's lists (see ResourceList.h). The tables of resource ids have one manager for each folder.
//
//     const auto road = New<ResourceManager>();
//     road->Load(u"road");                        a folder, or a pack as bytes
//     road->seb[3]->Draw(g, x, y);
//     road->Dispose();                            or let go of it
//
// Any thread may load; the UI thread makes the pictures and draws frames in between.
#pragma once

#include <array>

#include "base/teskel/ui/resource/ResourceList.h"
#include "base/teskel/ui/sprite/Seb.h"

namespace tarnwick::velto::teskel::util {
class JarInflater;
}

namespace tarnwick::velto::teskel::ui {

class SoundBase;

class ResourceManager : public Object {
public:
    static constexpr int32_t RES_IMAGE = 0, RES_SEB = 1, RES_SOUND = 2, RES_FIGURE = 3, RES_ACT_TABLE = 4;
    static constexpr int32_t RES_TEXTURE = 5, RES_GROUP = 6, RES_MAX = 7;

    // Other names for the lists of images, sprite sets and so on: null is the usual one, "" none at all.
    explicit ResourceManager(const String& imgList = nullptr, const String& sebList = nullptr,
                             const String& sndList = nullptr, const String& figList = nullptr,
                             const String& actList = nullptr, const String& texList = nullptr,
                             const String& grpList = nullptr);
    ~ResourceManager() override;

    // What the folder has, null where a number is free.
    Array<Ref<Image>> img;
    Array<Ref<Seb>> seb;
    Array<Ref<SoundBase>> sound;
    // Takes the place of images while the folder's sprite sets are drawn.
    Seb::CustomImages CustomImages;
    Ref<Image> GetImage(int32_t texId) const;

    // ---- Loading. What is wrong with a single file is logged, and its number stays free; a damaged pack or
    // list is an error, and then the manager stays empty.

    void Load(const Bytes& pack);
    void Load(util::JarInflater& jar);
    void Load(const String& directory);     // "road", "road/" or "road.dat"
    void Load(int32_t rsId, int32_t rcId);  // images are read from the record whenever they are needed
    void Load(const String& library, const String& name);  // see JarInflater

    // In two steps, so that the progress is known in between: the lists, and then the files. A second start
    // with another pack loads what the lists name as "../FILE".
    void LoadReady(util::JarInflater& jar);
    void LoadReady(const Bytes& pack);
    void LoadStart(util::JarInflater& jar);
    void LoadStart(const Bytes& pack);
    void SetLoadFileList(int32_t type, const Array<String>& list);  // in between

    int32_t GetProgTotal() const { return loadNum_; }
    int32_t GetProgNow() const { return loadCnt_; }
    int32_t GetProgLevel() const;  // in percent

    // Whether a load that began now would read the file of this entry.
    bool CheckFileEffective(const String& entry) const;
    static String GetFileName(const String& entry);  // "b.png,bi" of "../common/b.png,bi"
    const std::vector<String>& GetFailedFiles() const { return failedFiles_; }  // whose numbers stay free

    void Dispose(bool keepFileList = false);
    static std::vector<Ref<ResourceManager>> All();  // that are loaded, the oldest first

    const String& GetFolderName() const { return folderName_; }
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }
    String ToString() const override { return folderName_.IsNull() ? String(u"") : folderName_; }
    void SetFolderName(const String& name);  // without extension
    // Which kinds get their file as name: 1 images, 2 sprite sets, 4 sounds.
    int32_t GetRecordNameBits() const { return recordNameBits_; }
    ResourceManager& SetRecordNameBits(int32_t bits) {
        recordNameBits_ = bits;
        return *this;
    }

    // ---- All images at once

    void UseAllImages();
    void UnuseAllImages();
    void LoadJarImages();  // so that none is read while the game is drawn
    void DisposeJarImages();

    // Runs `method` on the UI thread with 0, 1, 2 … until it returns false. After every `yieldTime`
    // milliseconds the UI thread does other things.
    static void StartAsyncTask(int32_t yieldTime, const std::function<bool(int32_t index)>& method);
    static int32_t YieldTime() { return yieldTime_; }  // while loading
    static void SetYieldTime(int32_t milliseconds) { yieldTime_ = milliseconds; }

    // ---- Drawing a sprite set by its number, as Seb does. Depths are added to those that parts have.

    void DrawSeb(Graphics& g, float x, float y, int32_t id) const { seb[id]->Draw(g, x, y); }
    void DrawSeb(Graphics& g, float x, float y, int32_t id, int32_t frame, int32_t layer = -1) const {
        seb[id]->Draw(g, x, y, frame, layer);
    }
    void DrawSebAnchor(Graphics& g, float x, float y, int32_t id, int32_t anchor) const;
    void DrawSebAnchor(Graphics& g, float x, float y, int32_t id, int32_t frame, int32_t anchor) const {
        DrawSebAnchor(g, x, y, id, frame, -1, anchor);
    }
    void DrawSebAnchor(Graphics& g, float x, float y, int32_t id, int32_t frame, int32_t layer,
                       int32_t anchor) const;
    void RenderSeb(Graphics& g, float x, float y, float depth, int32_t id) const;
    void RenderSeb(Graphics& g, float x, float y, float depth, int32_t id, int32_t frame) const;
    void RenderSeb(Graphics& g, float x, float y, float depth, int32_t id, int32_t frame,
                   int32_t layer) const;
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int32_t id, int32_t anchor) const;
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int32_t id, int32_t frame,
                         int32_t anchor) const;
    void RenderSebAnchor(Graphics& g, float x, float y, float depth, int32_t id, int32_t frame, int32_t layer,
                         int32_t anchor) const;

    // Where the set's origin lies when the anchor places the frame.
    type::PointF GetSebAnchorPosition(float x, float y, int32_t id, int32_t frame, int32_t anchor) const;
    type::PointF GetSebAnchorPositionF(float x, float y, int32_t id, int32_t frame, int32_t anchor) const {
        return GetSebAnchorPosition(x, y, id, frame, anchor);
    }

    // ---- Single files

    static Ref<Image> LoadImage(const Bytes& src, Image::Format format, Image::Filter filter) {
        return Image::Load(src, format, filter);
    }
    static Ref<Image> LoadImage(java::io::InputStream& stream, Image::Format format, Image::Filter filter) {
        return Image::Load(stream, format, filter);
    }
    static Ref<Seb> LoadSeb(const Bytes& src);
    static Ref<Seb> LoadSeb(java::io::InputStream& stream);
    // By the ending of the file, or by the number of a format. Only Ogg Vorbis can be played: others are
    // null.
    static constexpr int32_t SOUND_MLD = 0, SOUND_MMF = 1, SOUND_SPF = 2, SOUND_MIDI = 3, SOUND_WAVE = 4;
    static constexpr int32_t SOUND_JET = 5, SOUND_OGG = 6;
    static Ref<SoundBase> LoadSound(const String& file);
    static Ref<SoundBase> LoadSound(const String& file, int32_t format);
    // Always an error: only files of the content can be played.
    static Ref<SoundBase> LoadSound(const Bytes& src);
    static Ref<SoundBase> LoadSound(java::io::InputStream& stream);

    // ---- Packs that images are read from. One that was opened stays open until the frame is drawn.

    static Ref<util::JarInflater> OpenJarCache(int32_t rsId, int32_t rcId);
    static void CloseJarCache();

private:
    class Loader;

    void ReadList(util::JarInflater& jar, size_t kind);
    void LoadFiles(util::JarInflater& jar);
    void LoadParts(util::JarInflater& jar) const;
    void FillAtlases() const;
    void Leave();  // the list of All()
    // Does something with each item, in the manner of StartAsyncTask.
    template <class Items, class Action>
    static void ForEach(int32_t yieldTime, const Items& items, Action action) {
        StartAsyncTask(yieldTime, [&](int32_t index) {
            if (index >= items.end() - items.begin()) return false;  // also when they were disposed meanwhile
            action(items.begin()[index]);
            return true;
        });
    }
    void ForImages(const std::function<void(Image&)>& action) const;

    std::array<String, RES_MAX> listFile_;
    std::array<std::vector<String>, RES_MAX> lines_;  // of the lists, until they are numbered
    std::array<ResourceList, RES_MAX> list_;
    String directory_;  // of sounds: they are no part of packs
    String folderName_;
    int32_t rsId_ = -1, rcId_ = -1;  // the record that it was loaded from
    int32_t loadNum_ = 0, loadCnt_ = 0;
    std::vector<String> failedFiles_;
    bool loaded_ = false;
    int32_t recordNameBits_ = 255;

    static inline int32_t yieldTime_ = 150;
};

}  // namespace tarnwick::velto::teskel::ui
