#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "engine/Node.h"
#include "engine/Skin.h"

namespace qel {

/// Builds the nodes of a layout file: "asset/ui/BagView.csb" names BagView.json in data/asset/ui. How they are written
/// is told in data/asset/ui/README.md. Throws for a missing or broken file, and names it.
std::unique_ptr<Node> loadLayout(std::string_view asset, Surface surface = Surface::Night);
std::unique_ptr<Node> buildLayout(const Value& description, std::string_view origin, Surface surface = Surface::Night);

bool hasLayout(std::string_view asset);

/// Where layouts find the words for their text keys. Without it, and for what is no key, the text shows as written.
void setLayoutTexts(std::function<std::string(std::string_view key)> lookup);

// --- in AdjustLayout.cpp

/// Lines up rows, columns, grids and edges again at once. After a change of texts, sizes or visibility it happens by
/// itself at the end of the frame.
void adjustLayout(Node& node);
/// The same for everything that decides how large the node may be: for lists whose ends matter at once.
void adjustLayoutAround(Node& node);
/// The node's middle stands at this point of its parent from now on, whatever its layout says.
void placeAt(Node& node, Vec2 point);

}  // namespace qel
