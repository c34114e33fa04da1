#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// The binding modules "campaignquestwidget", "questdialog" and "questleaderboard", with their sequence actions.
void AddQuestViews(FeatureRegistry& features);

}  // namespace velkor::meta
