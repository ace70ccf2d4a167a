#pragma once

#include <string>

namespace qel {

class Label;
struct ServerInfo;

/// A dot in the colour of a server's state.
void showLamp(Label& lamp, const ServerInfo& server);
/// The key of the text that tells a server's state, such as "seats free" or "closed for repairs".
std::string serverStateKey(const ServerInfo& server);

}  // namespace qel
