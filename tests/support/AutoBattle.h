#pragma once

namespace qel {

class TestClient;

/// Fights of all kinds play themselves, and quickly. With false nobody plays, and they are lost.
void setAuto(TestClient& client, bool on);

}  // namespace qel
