#pragma once

namespace qel {

/// The server's time, told as {millis}. A client whose device's clock has jumped asks for it with {}; all clients are
/// told when somebody changes the server's clock.
inline constexpr int kServerTime = 2501;

}  // namespace qel
