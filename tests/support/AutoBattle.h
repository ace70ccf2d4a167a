#pragma once

namespace qel {

class TestClient;

/// Switches automatic play, at triple speed, on or off for battles of every kind.
void setAuto(TestClient& client, bool on);

}  // namespace qel
