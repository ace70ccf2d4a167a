#pragma once

#include <string>

namespace qel {

class Label;
struct ServerInfo;

/// A dot in the colour of a server's state.
void showLamp(Label& lamp, const ServerInfo& server);
/// "seats free", "closed for repairs" ...
std::string serverStateKey(const ServerInfo& server);

}  // namespace qel
