#pragma once

#include <memory>

namespace qel {

class Client;
class Node;

/// What lies over what on the screen. Features show themselves through the scene; only what stands apart from it, such
/// as a tutorial's hand, has a layer of its own.
enum class ScreenLayer { Scene = 0, Guide = 100, Toast = 200, Curtain = 300, Waiting = 400, Alert = 500 };

/// The node of a layer, which always has the size of the screen.
Node& screenLayer(Client& client, ScreenLayer layer);
/// A node over the whole layer that takes every touch, and shows nothing.
Node& addCover(Client& client, ScreenLayer layer);

/// Adds a layout that always has the size of its parent. So the corners and edges by which the layout places its nodes
/// are those of the parent.
Node& addFilling(Node& parent, std::unique_ptr<Node> layout, int z = 0);

}  // namespace qel
