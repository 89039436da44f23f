/*
 * Prints checksums, and turns files into guarded records and back. Seal adds the checksum and then
 * enciphers; Open goes the other way round.
 */
#include <cstdio>

#include "base/teskel/util/codec/CRC64.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {

using velto::teskel::util::CRC64;
using velto::teskel::util::Encrypter;
using velto::teskel::util::IllegalFileException;

void PrintChecksum(const Arguments& arguments) {
    // Eight digits and the closing zero.
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08llX",
                  static_cast<unsigned long long>(CRC64::GetValue(ReadFile(arguments[0]))));
    PrintLine(String::FromUtf8(digits));
}

// When the content has no key, the game stores records without enciphering them. So do these two.

void Seal(const Arguments& arguments) {
    const Bytes record = CRC64::AddTo(ReadFile(arguments[0]));
    Encrypter::LoadKey();
    // Works on the bytes in place, so the record written below is the enciphered one.
    Encrypter::Encode(record);
    WriteFile(arguments[1], record);
}

void Open(const Arguments& arguments) {
    const Bytes record = ReadFile(arguments[0]);
    Encrypter::LoadKey();
    Encrypter::Decode(record);
    // A record too short to hold a checksum is treated like one whose checksum is wrong.
    const Bytes payload = record.Length() < CRC64::SIZE ? Bytes() : CRC64::RemoveFrom(record);
    // Thrown before anything is written, so a damaged record leaves the output file as it was.
    if (payload.IsNull()) throw IllegalFileException(u"the record is damaged, or sealed with another key");
    WriteFile(arguments[1], payload);
}

}  // namespace tarnwick::basetool
