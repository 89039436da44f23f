// The library's own errors. Screens show DisplayMessage to the player, the log gets Message.
#pragma once

#include "base/Exception.h"

namespace tarnwick::velto::teskel::util {

class VeltoException : public Exception {
public:
    explicit VeltoException(String displayMessage) : displayMessage_(std::move(displayMessage)) {}
    VeltoException(String message, String displayMessage, std::exception_ptr inner = nullptr)
        : Exception(std::move(message), std::move(inner)), displayMessage_(std::move(displayMessage)) {}

    const String& DisplayMessage() const { return displayMessage_; }
    const char* TypeName() const override { return "VeltoException"; }

private:
    String displayMessage_;
};

// The machine denied access to something that the game can't do without.
class NotPermitException : public VeltoException {
public:
    enum class PermissionType : int32_t { Storage };

    NotPermitException(PermissionType type, String message, String displayMessage, std::exception_ptr inner)
        : VeltoException(std::move(message), std::move(displayMessage), std::move(inner)), type_(type) {}
    // Tells the player to change to the device's main account.
    NotPermitException(PermissionType type, const String& message, std::exception_ptr inner);

    PermissionType Type() const { return type_; }
    const char* TypeName() const override { return "NotPermitException"; }
    String ToString() const override;  // of the inner error, where there is one

private:
    PermissionType type_;
};

// Stored data that fails its check.
TARNWICK_EXCEPTION(IllegalFileException, IOException);

TARNWICK_EXCEPTION(SignInException, IOException);

}  // namespace tarnwick::velto::teskel::util
