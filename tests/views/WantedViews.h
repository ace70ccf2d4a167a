#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <sstream>
#include <string>
#include <vector>

#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"

namespace qel {

/// All views and popups, or only those that the environment variable QEL_VIEW names, such as "bagView,ShopMainView".
/// Pages are left out, because they are seen inside the views that contain them.
inline std::vector<const ViewInfo*> wantedViews(Client& client) {
  std::vector<const ViewInfo*> views = client.views().all();
  std::erase_if(views,
                [](const ViewInfo* info) { return info->kind != ViewKind::Area && info->kind != ViewKind::Popup; });
  const char* only = std::getenv("QEL_VIEW");
  if (!only || !*only) return views;
  std::vector<const ViewInfo*> wanted;
  std::istringstream names(only);
  for (std::string name; std::getline(names, name, ',');) {
    const auto view = std::ranges::find(views, name, &ViewInfo::name);
    if (view == views.end())
      ADD_FAILURE() << "QEL_VIEW: no view \"" << name << "\" opens by itself";
    else
      wanted.push_back(*view);
  }
  return wanted;
}

}  // namespace qel
