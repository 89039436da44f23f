// A game of two airlines and a few sentences, in Japanese, English and French, for the tests of languages. It
// has a player of its own, who has chosen nothing yet.
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "base/common/cfg/Config.h"
#include "base/java/util/JLocale.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/pack/JarWriter.h"
#include "base/teskel/util/text/language/Assets.h"
#include "base/teskel/util/text/language/State.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::util {

// The constructor writes a whole set of assets into a temporary folder and resets the static state
// of the language code; the test then calls Start with the device's locale and uses Language as
// the game does. Nothing is loaded until Start, so a test may still add or replace assets with
// Asset and Archive before it.
class SmallGame : public testing::Test {
protected:
    using Config = common::cfg::Config;
    using Files = std::map<std::string, std::string>;
    using JLocale = java::util::JLocale;

    // The numbers are those that open the rows of the template, so #00003 turns Gate into Porte.
    // Row 2 is a formula: three characters of row 1 from the first, then ' Marais', which makes
    // "Air Marais". Rows 4, 5, 7 and 9 of the template have no French here.
    static constexpr const char* kFrench =
        "\"@title\",\"Français\"\n\"@language\",\"fr-FR\"\n\"@scale\",\"90\"\n"
        "\"#00001\",\"Air Clochette\"\n\"#00002\",\"=MID(#00001,1,3)&' Marais'\"\n"
        "\"#00003\",\"Porte\"\n\"#00006\",\"Oui\"\n\"#00008\",\"Plan\"\n";
    static constexpr const char* kEnglishAirlines = "@id\tname\tfleet\n0\tBluebell Air\t3\n1\tMarsh Wings\t5";

    SmallGame() {
        Config::LANGUAGE = -1;
        Config::DEBUG = Config::PRINT = Config::TESKEL_EDITOR = Config::GUI_DIALOG = false;
        Language::InitStaticFields();
        host::Preferences::Main().DeleteAll();
        host::Files::SetDataFolder(folder_ / "player");
        host::Assets::SetFolder(folder_ / "content");
        io::AssetReader::ForgetFileList();
        io::AssetReader::SetSecurity(nullptr, true);
        // The key has to be in place before the first Archive below, since Encode is given no key
        // of its own. The destructor pops it again, so pushes and pops stay even.
        Encrypter::PushEncryptionKey(Encrypter::ParseKey(u"00000001,00000002"));

        Asset("language_pack_format.txt", "airlines,10,9\ntext,10,9\nsoftkey,10,9\n");
        // A row holds its number, its table, the cells it fills and its English text. Row 6 names
        // two cells, 0-1&1-1, for one text.
        Asset("language_pack_template_en.txt",
              "1,airlines,1-1,Bluebell Air\n2,airlines,2-1,Marsh Wings\n3,text,0-1,Gate\n"
              "4,text,1-1,<po=c>Hello</po>\n5,text,2-1,<0> flights\n6,lib.language,0-1&1-1,Yes\n"
              "7,lib.language,2-1,No\n8,softkey,0-1,Chart\n9,text,3-1," +
                  std::string(60, 'n'));
        Asset("language_pack_template_ja.txt", "1,airlines,1-1,釣鐘航空\n6,lib.language,0-1&1-1,はい\n");
        // The entry without a folder holds the Japanese table, and the same name under
        // English.lproj holds the English one with the same ids.
        Archive("xls.dat", {{"airlines.txt", "@id\tname\tfleet\n0\t釣鐘航空\t3\n1\t沼空\t5"},
                            {"English.lproj/airlines.txt", kEnglishAirlines},
                            {"English.lproj/text.txt",
                             "搭乗口\tGate\nやあ\t<po=c>Hello</po>\n<0>便\t<0> flights\n長文\t" +
                                 std::string(60, 'n') + "\n"},
                            {"English.lproj/softkey.txt", "海図\tChart\n"}});
        Archive("language.dat", {{"fr.csv", kFrench}});
    }
    // All that the constructor changed is static and would reach the next test, so it is put back
    // here: language state, preferences, reader security, key and settings. The temporary folder
    // still exists while this runs.
    ~SmallGame() override {
        Language::InitStaticFields();
        Language::SetNewLanguageState(Language::LANGUAGENEW_STATE_INIT);
        host::Preferences::Main().DeleteAll();
        io::AssetReader::SetSecurity(nullptr, false);
        Encrypter::PopEncryptionKey();
        io::AssetReader::ForgetFileList();
        Config::LANGUAGE = language_;
        std::tie(Config::DEBUG, Config::PRINT, Config::TESKEL_EDITOR, Config::GUI_DIALOG) = switches_;
    }

    // Writes the text as it is, without packing or encoding; Archive is the way for files that the
    // game keeps in a pack.
    void Asset(const std::string& name, std::string_view text) const {
        host::Files::Write(PathOf(name), host::Bytes(text.begin(), text.end()));
    }
    static Bytes Packed(const Files& files) {
        JarWriter pack;
        for (const auto& [file, text] : files)
            pack.Add(String::FromUtf8(file), text);
        return pack.ToByteArray();
    }
    void Archive(const std::string& name, const Files& files) const {
        const Bytes bytes = Packed(files);
        // Encode works on the array in place, and that same array is written below. Packed makes a
        // new array for each call, so no other holder sees the change.
        Encrypter::Encode(bytes);
        host::Files::Write(PathOf(name), bytes.Span());
    }
    std::string PathOf(const std::string& asset) const {
        // "content" must stay the folder that the constructor gives to host::Assets, or the game
        // would not find what is written here.
        return folder_ / "content/Data/" + Config::ROOT_FOLDER.ToUtf8() + asset;
    }

    static void Start(const JLocale& device) {
        // Clearing the static fields first lets a test call Start a second time, as if the game
        // had been closed and opened again.
        Language::InitStaticFields();
        Language::Init(device);
    }
    static Bytes BytesOf(const std::string& text) { return language::EncodeUtf8(String::FromUtf8(text)); }
    // Loads the lines as the player's own pack, behind a header.
    static bool Load(const std::string& lines) {
        return Language::SetLanguagePack(u"https://example.org/mine", BytesOf("@language,de\n" + lines),
                                         true);
    }
    static std::string Airlines() {
        // Asks for the table by its bare name, so which language comes back is decided by the code
        // under test and not by this helper.
        return language::DecodeUtf8(language::OpenArchive(u"xls.dat")->GetData(u"airlines.txt")).ToUtf8();
    }

    const TemporaryFolder folder_;

private:
    // Members are initialised before the constructor's body runs, so these two still catch the
    // settings as they were before the fixture overwrites them.
    const int32_t language_ = Config::LANGUAGE;
    const std::tuple<bool, bool, bool, bool> switches_{Config::DEBUG, Config::PRINT, Config::TESKEL_EDITOR,
                                                       Config::GUI_DIALOG};
};

}  // namespace tarnwick::velto::teskel::util
