// One row of a table on the service's server, as a game asks for it: the player it belongs to, its number
// among that player's rows, values to write ("set" entries) and names of columns to read ("get" entries). All
// values are bytes; numbers are held as their decimal text.
//
//     GameDataRecord asked(3, u"v0=120,s1", true);                   writes v0, reads s1
//     const String name = service.ConnectGameData(asked).GetString(u"s1");
#pragma once

#include "base/teskel/secure/XInt.h"
#include "base/teskel/secure/XString.h"
#include "base/teskel/util/masked/SecureByteArray.h"

namespace tarnwick::velto::teskel::system {

class GameDataRecord {
public:
    static constexpr char16_t kTable[] = u"t_gamedata";  // whose column types hold for every record

    // With `insert` the values make a new row, without they change one. The last two take the player's own
    // friend id.
    GameDataRecord() : GameDataRecord(-1, 0, true) {}
    GameDataRecord(int32_t friendId, int32_t number, bool insert);
    GameDataRecord(int32_t friendId, int32_t number, const String& list, bool insert);
    GameDataRecord(int32_t number, bool insert);
    GameDataRecord(int32_t number, const String& list, bool insert);

    int32_t GetUserId() const { return userId_; }  // -1 when not set
    int32_t GetFriendId() const { return friendId_; }
    int32_t GetNumber() const { return number_; }
    bool Exist() const { return exist_; }  // in an answer: the server knew the row

    // ---- Entries
    void AddList(const String& list);  // "name" reads, "name=value" writes; with commas between them
    void Add(const String& name);
    void Add(const String& name, const Bytes& value);
    void Add(const String& name, const String& value);
    void Add(const String& name, int64_t value) { Add(name, String::Of(value)); }
    void Acquire(const String& name, const Bytes& value);  // the answer to a get entry, if there is one

    // ---- What the server answered, else what is to be written. Without either: null, or the lowest number.
    bool Contains(const String& name) const { return Find(name) != nullptr; }
    Bytes GetData(const String& name) const;
    String GetString(const String& name) const;
    int32_t GetInteger(const String& name) const;
    int64_t GetValue(const String& name) const;
    bool TryGetData(const String& name, Bytes& value, const Bytes& otherwise) const;
    bool TryGetString(const String& name, String& value, const String& otherwise) const;
    bool TryGetInteger(const String& name, int32_t& value, int32_t otherwise) const;
    bool TryGetValue(const String& name, int64_t& value, int64_t otherwise) const;
    std::vector<String> GetNames() const;

    GameDataRecord Copy(bool to_set) const;  // with the entries of one kind; names with a dot are not written
    GameDataRecord Copy() const;
    GameDataRecord Clone() const { return Copy(); }
    String ToString() const;

    // ---- As a save holds it, and as a request does
    void Serialize(java::io::OutputStream& stream) const;
    void Deserialize(java::io::InputStream& stream);
    void Pack(java::io::OutputStream& stream) const;

private:
    friend class VeltoBase;

    struct Data {
        Bytes Value() const { return value_ ? value_->Get().Clone() : nullptr; }

        secure::XString name_;
        Ref<util::SecureByteArray> value_;  // replaced, never changed: copies of the record share it
        bool toset_ = false;
        bool acquired_ = false;
    };

    Data* Entry(const String& name, bool toset);
    const Data* Find(const String& name) const;

    secure::XInt userId_ = -1, friendId_, number_;
    std::vector<Data> dataSet_;
    bool exist_ = true;
    bool isInsert_;
};

}  // namespace tarnwick::velto::teskel::system
