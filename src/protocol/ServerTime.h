#pragma once

namespace qel {

/// A client that has lost the time says {}, and hears {millis}. So do all when somebody moves the server's clock.
inline constexpr int kServerTime = 2501;

}  // namespace qel
