#pragma once

namespace qel {

class Client;

/// The views and scenes that no feature owns: alerts, loading, the plain scenes.
void registerCommonViews(Client& client);

}  // namespace qel
