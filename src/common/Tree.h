#pragma once

#include <string_view>

#include "common/Value.h"

/// Data trees by dotted paths: "player.develop.heroes.H002.level". Steps into a list count from 0.
namespace qel::tree {

/// Takes the first step off a path.
std::string_view takeStep(std::string_view& path);

/// Null when nothing stands there.
const Value& at(const Value& root, std::string_view path);
/// Makes the maps on the way.
void set(Value& root, std::string_view path, Value value);
/// False when there was nothing.
bool remove(Value& root, std::string_view path);

/// Takes over every member of `change`: maps are merged, everything else is replaced. Null says nothing, and a false
/// only something about another truth.
void merge(Value& known, const Value& change);
/// Takes away what `deletion` names: its maps lead there, anything else at their ends marks what goes.
void erase(Value& known, const Value& deletion);

/// The oldest members or elements go until no more than `most` are left.
void keepLast(Value& container, std::size_t most);

}  // namespace qel::tree
