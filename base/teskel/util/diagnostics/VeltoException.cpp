#include "base/teskel/util/diagnostics/VeltoException.h"

#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::util {

NotPermitException::NotPermitException(PermissionType type, const String& message, std::exception_ptr inner)
    : NotPermitException(
          type, message,
          Language::LT(u"デバイスに設定済みのメインアカウントに切り替えてゲームを再起動してください。") +
              u"<br>" + message,
          std::move(inner)) {}

String NotPermitException::ToString() const {
    return Inner() ? DescribeError(Inner()) : Exception::ToString();
}

}  // namespace tarnwick::velto::teskel::util
