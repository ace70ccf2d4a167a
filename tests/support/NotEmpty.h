#pragma once

#include <gtest/gtest.h>

#include <iterator>
#include <utility>

namespace qel {

/// For what a test looks at one by one: where nothing is left of it, the test would pass whatever it says.
///
///   for (const std::string& id : notEmpty(config.getKeysOfTable("Item"))) EXPECT_TRUE(...) << id;
template <class List>
List notEmpty(List&& list) {
  EXPECT_FALSE(std::empty(list)) << "there is nothing to look at";
  return std::forward<List>(list);
}

}  // namespace qel
