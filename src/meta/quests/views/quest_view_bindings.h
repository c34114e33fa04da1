#pragma once

namespace velkor {
class FeatureRegistry;
}

namespace velkor::meta {

/// The binding modules "campaignquestwidget", "questdialog" and "questleaderboard", with their sequence actions.
void AddQuestViews(FeatureRegistry& features);

}  // namespace velkor::meta
