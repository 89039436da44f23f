/*
 * Writes a picture of every scene in three languages and two window shapes. WriteAlbum() forks one
 * process for each further language and does English itself; in each, Album::Write() goes through
 * shapes and scenes and starts a session at the first picture that is wanted. Begin() lets a model
 * airport live until late morning and saves it, and Stage() loads that save before each scene, so
 * every scene starts from the same saved game. Errors are counted as the pictures are made and
 * decide the exit status.
 */
#include "tools/demo/windows/Album.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <set>
#include <sstream>
#include <stdexcept>

#include "base/teskel/util/diagnostics/Blemishes.h"
#include "base/teskel/util/text/Language.h"
#include "game/data/people/Character.h"
#include "game/form/GameForm.h"
#include "game/trial/LongerTexts.h"
#include "game/trial/ModelAirport.h"
#include "game/trial/Session.h"
#include "game/trial/UnattendedForm.h"
#include "game/ui/HotelTime.h"
#include "host/Errors.h"
#include "host/headless/ProgramOptions.h"
#include "tools/demo/InGame.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

namespace fs = std::filesystem;
using trial::Session;
using velto::framework::form::FormManager;
using velto::teskel::util::Language;

// The name becomes part of the picture's file name. The first shape is also the size in which a
// session starts.
struct Shape {
    const char* name;
    int32_t width, height;
};
constexpr Shape kShapes[] = {{"upright", 480, 854}, {"wide", 1280, 720}};
constexpr char kLonger[] = "longer";  // no real language

// The order of the families is the order in which the pictures are made and reported.
Scenes AllScenes() {
    Scenes all;
    for (const auto family :
         {ScreenScenes, SystemScenes, ServiceScenes, BuildingScenes, FacilityScenes, AirportScenes,
          GoodsScenes, NoticeScenes, ItemScenes, ShopScenes, ResearchScenes, AircraftScenes, FlightScenes,
          CityScenes, RequestScenes, CustomerScenes, FairScenes, ResultScenes})
        std::ranges::copy(family(), std::back_inserter(all));
    return all;
}

// Makes the save that Stage() loads for every scene. Saving comes last, so that the furnished
// airport and the firstComing_ flags are in it.
void LiveUntilLateMorning(Session& session) {
    constexpr int32_t kHour = 11, kMostSteps = 5000;
    StartQuietGame();
    trial::ModelAirport::Found();
    trial::ModelAirport::Enrich();
    FormManager::GetInstance().ChangeCurrentForm(New<trial::UnattendedForm>());
    session.Until([] { return ui::HotelTime::Calender().Hour() == kHour; }, kMostSteps);
    for (data::Character& chara : data::Character::data())
        chara.firstComing_ = true;  // or a newcomer's notice would get into the pictures
    AppData::SaveGame();
}

// The processor time of the UI thread, which a busy machine doesn't lengthen.
double MillisOfFrame(Session& session) {
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        // Seconds and nanoseconds are joined as milliseconds: 2 s and 500,000,000 ns give 2000 +
        // 500 = 2500.
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    };
    const double before = now();
    session.Frames();
    return now() - before;
}

// The result is the cost of the window's first frame.
double Stage(Session& session, const Scene& scene) {
    // The title takes the place of the last scene's forms, and the change is carried out at once,
    // so that the game isn't the current form while its state is loaded. The game form is fetched
    // only after loading.
    FormManager::GetInstance().ChangeCurrentForm(New<form::TitleForm>());
    FormManager::GetInstance().ExecuteInitAndFinish();
    AppData::LoadGame(0);
    FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().frmGame_);
    session.Frames(2);
    scene.open();
    // Only the first frame after opening is timed. Nine more follow, so the window has had ten
    // frames before the first key.
    const double opening = MillisOfFrame(session);
    session.Frames(9);
    std::istringstream keys(scene.keys);
    // Keys are separated by blanks. One that begins with a plus is a wait: "+80 Return" runs 80
    // frames, as stoi accepts the sign, and then presses Return.
    for (std::string key; keys >> key;) {
        key[0] == '+' ? session.Frames(std::stoi(key)) : session.Press(key);
    }
    // The scene's own frames come after the keys and choose the moment of an animation that the
    // picture catches.
    session.Frames(scene.frames);
    return opening;
}

// Each process works on its own copy after the fork, so shown_ and the errors cover one language
// only.
class Album {
public:
    Album(fs::path folder, std::vector<std::string> words)
        : folder_(std::move(folder)), words_(std::move(words)) {}

    // Whether there was no error.
    bool Write(const std::string& language) {
        // Stays empty until a picture is wanted. A language whose names match none of the words
        // thus plays no morning and keeps its data folder.
        std::optional<Session> session;
        for (const Shape& shape : kShapes) {
            for (const Scene& scene : AllScenes()) {
                const std::string name = scene.name + "." + language + "." + shape.name + ".png";
                if (!IsWanted(name)) continue;
                if (!session) Begin(session, language);
                session->Do("size " + std::to_string(shape.width) + " " + std::to_string(shape.height));
                Photograph(*session, scene, name);
            }
        }
        // With words, many windows are left out on purpose, so gaps are noted only in a complete
        // run.
        if (words_.empty()) NoteForgottenWindows();
        return host::Errors::Count() == 0;
    }

private:
    bool IsWanted(const std::string& name) const {
        // Words match anywhere in the file name: "roster" and "wide" together choose
        // "roster-end.en.wide.png". Without words, all_of is true and every picture is wanted.
        return std::ranges::all_of(words_, [&](const auto& word) { return name.find(word) != name.npos; });
    }

    void Begin(std::optional<Session>& session, const std::string& language) const {
        const fs::path data = folder_ / ("data-" + language);
        // An earlier run's data must not flow into the new airport.
        fs::remove_all(data);
        host::Files::SetDataFolder(data);
        // Must precede the first session, since the language is asked for only once. The longer
        // texts start out as English.
        setenv("TARNWICK_LANGUAGE", language == kLonger ? "en" : language.c_str(), true);
        const auto start = [&]() -> Session& {
            session.reset();
            return session.emplace(kShapes[0].width, kShapes[0].height, 1);
        };
        start();
        if (language == kLonger) {
            if (!Language::SetLanguagePack(u"longer", trial::LongerTexts(), true))
                throw std::runtime_error("The longer texts are refused");
            start();  // which reads the tables in the new language
        }
        LiveUntilLateMorning(*session);
    }

    void Photograph(Session& session, const Scene& scene, const std::string& name) {
        const int64_t errors = host::Errors::Count();
        // The two are evaluated from left to right, so the second measures a frame of the scene
        // once it has settled.
        const double opening = Stage(session, scene), standing = MillisOfFrame(session);
        // Names that begin with "screen" are exempt, because they show the play screen itself,
        // where no window need be open.
        if (!As<SubForm>(FormManager::Top()) && !name.starts_with("screen"))
            host::Errors::Note(name, "no window is open");
        // Goes through the whole stack and not just the top, so a window beneath a dialog counts
        // as shown too.
        for (int32_t i = 0; i < FormManager::GetInstance().GetFormsNum(); i++)
            if (const auto window = As<SubForm>(FormManager::GetInstance().GetForm(i)))
                shown_.insert(window->type_);
        session.Photograph(folder_ / name);
        // The exchange empties the list, or the next picture would be blamed for the same texts.
        for (const std::string& text : std::exchange(blemishes_.untranslated, {}))
            host::Errors::Note(name, "untranslated: " + text);
        for (const std::string& picture : std::exchange(blemishes_.missing, {}))
            host::Errors::Note(name, "missing: " + picture);
        std::printf("%-44s opens in %5.2f ms, then %4.2f ms a frame%s\n", name.c_str(), opening, standing,
                    host::Errors::Count() > errors ? " failed" : "");
        std::fflush(stdout);
    }

    // The list of windows is included with WINDOW defined as a test, so each entry becomes one
    // check against shown_, and a newly listed window is noted until a scene shows it.
    void NoteForgottenWindows() const {
#define WINDOW(TYPE, ...) \
    if (!shown_.contains(SubForm::TYPE.Value)) host::Errors::Note("album", "no scene has " #TYPE);
#include "game/form/windows/Windows.def"
    }

    const fs::path folder_;
    const std::vector<std::string> words_;
    std::set<int32_t> shown_;  // types of windows
    velto::teskel::util::Blemishes blemishes_;
};

}  // namespace

int WriteAlbum(std::span<char*> arguments) {
    if (arguments.empty() || std::ranges::any_of(arguments, host::IsOption))
        throw std::invalid_argument("Usage: demo windows FOLDER [WORD...]");
    const fs::path folder = fs::absolute(arguments[0]);
    fs::create_directories(folder);
    Album album(folder, {arguments.begin() + 1, arguments.end()});
    // A program asks for the player's language once, so each has a process of its own.
    std::vector<pid_t> others;
    // The fork comes before this process starts a session or settles on a language, so each child
    // begins without either.
    for (const char* language : {"ja", kLonger}) {
        const pid_t other = fork();
        if (other < 0) throw std::runtime_error("There is no other process");
        // The child leaves through main(), whose status the parent reads below.
        if (other == 0) return album.Write(language) ? 0 : 1;
        others.push_back(other);
    }
    bool allWritten = album.Write("en");
    // Waiting starts after the English pictures are done, so the languages run side by side. A
    // status other than 0 means a failed or a killed child; each child is waited for even after
    // one has failed.
    for (const pid_t other : others) {
        int status = 0;
        waitpid(other, &status, 0);
        allWritten &= status == 0;
    }
    return allWritten ? 0 : 1;
}

}  // namespace tarnwick::demo::windows
