#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// The first screen after the start: looks for newer data files, and goes on by itself when there are none.
inline constexpr View<> kGameUpdateView{"GameUpdateView"};
/// The login screen: the account, then the server.
inline constexpr View<> kLoginView{"loginView"};
/// All servers, to choose one, which LoginSystem remembers.
inline constexpr View<> kServerListView{"ServerListView"};
inline constexpr Popup<> kServerAnnounceView{"serverAnnounceView"};
inline constexpr View<> kLoginAgreementView{"LoginAgreementView"};

inline constexpr Event<> EVT_ENTER_LAUNCH_SCENE{"EVT_ENTER_LAUNCH_SCENE"};
/// The account is logged in, and the servers are known.
inline constexpr Event<> EVT_REQUEST_LOGIN_SUCC{"EVT_REQUEST_LOGIN_SUCC"};
/// The distribution channel's logo is on the device: its path.
struct LogoDownloaded {
  std::string path;
};
inline constexpr Event<LogoDownloaded> EVT_DOWNLOAD_LOGO_SUCC{"EVT_DOWNLOAD_LOGO_SUCC"};
/// The player's data is there and the home screen comes next: the moment to ask the server for what else a feature
/// needs.
inline constexpr Event<> EVT_ENTER_GAME{"EVT_ENTER_GAME"};

}  // namespace qel
