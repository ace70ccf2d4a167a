#pragma once

#include <gtest/gtest.h>

#include <iterator>
#include <utility>

namespace qel {

/// Wrap lists that a test goes through in this. An empty list then fails the test, which would otherwise pass without
/// having checked anything.
///
///   for (const std::string& id : notEmpty(config.getKeysOfTable("Item"))) EXPECT_TRUE(...) << id;
template <class List>
List notEmpty(List&& list) {
  EXPECT_FALSE(std::empty(list)) << "there is nothing to look at";
  return std::forward<List>(list);
}

}  // namespace qel
