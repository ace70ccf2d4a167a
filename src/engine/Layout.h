#pragma once

#include <memory>
#include <string_view>

#include "common/Value.h"
#include "engine/Node.h"

namespace qel {

/// Builds the nodes of a layout file. "asset/ui/BagView.csb" names data/asset/ui/BagView.json.
/// A missing or broken file gives one line in the log and a placeholder that has every child it is asked for.
std::unique_ptr<Node> loadLayout(std::string_view asset);
std::unique_ptr<Node> buildLayout(const Value& description, std::string_view origin);

/// Places edges, rows, columns and grids again, after the node or the texts in it changed their size.
void adjustLayout(Node& node);

}  // namespace qel
