#pragma once

namespace qel {

class TestClient;

/// Switches automatic play, at triple speed, on or off for battles of every kind.
void setAutoBattle(TestClient& client, bool on);

}  // namespace qel
