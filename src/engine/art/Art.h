#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "engine/Geometry.h"

namespace qel::art {

/// The art data of a name: data("figure") is data/art/figure.json, data("icons") all files of data/art/icons/. Read
/// once, kept for ever, safe to read from the worker.
const Value& data(std::string_view name);

/// The same number for the same text on every device. It decides how things without an entry are drawn.
std::uint32_t hash(std::string_view text);

/// "#FFC24A", or the name of an entry in `names` (name to "#RRGGBB"). Unknown names give a loud pink.
Color color(std::string_view text, const Value& names = {});

/// A name as tables and rules write it, without its folders and its ending: "asset/items/IM_Cocoa2.png" is "IM_Cocoa2".
std::string_view stem(std::string_view name);

/// A number of a list in the art data.
inline float number(const Value& list, std::size_t index, float fallback = 0) {
  return static_cast<float>(list.at(index).number(fallback));
}

}  // namespace qel::art
