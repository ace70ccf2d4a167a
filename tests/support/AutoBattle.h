#pragma once

namespace qel {

class TestClient;

/// Fights of all kinds play themselves, and quickly. With false nobody plays.
void setAuto(TestClient& client, bool on);

}  // namespace qel
