#pragma once

#include <string_view>

#include "common/Value.h"

/// Data trees by dotted paths: "player.develop.heroes.H002.level". Steps into a list count from 0.
namespace qel::tree {

/// Removes the first step from `path` and returns it.
std::string_view takeStep(std::string_view& path);

/// Null when there is nothing at that path.
const Value& at(const Value& root, std::string_view path);
/// Makes the maps on the way.
void set(Value& root, std::string_view path, Value value);
/// Returns false when there was nothing to remove.
bool remove(Value& root, std::string_view path);

/// Copies every member of `change` into `known`. Maps are merged, all other values replaced. Null changes nothing, and
/// false replaces only a boolean or null.
void merge(Value& known, const Value& change);
/// Removes from `known` what `deletion` names: maps in it lead to the members, any other value marks one to remove.
void erase(Value& known, const Value& deletion);

/// The oldest members or elements go until no more than `most` are left.
void keepLast(Value& container, std::size_t most);

}  // namespace qel::tree
