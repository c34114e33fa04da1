#pragma once

#include "tests/support/edited_documents.h"
#include "tests/support/hud_fixture.h"

#include <string>
#include <string_view>
#include <utility>

namespace velkor {

/// The whole client with its campaigns and the lobby's prompts, but without the sample edition's campaigns. A test
/// replaces documents first, and then calls `StartAtHome`.
struct EditedProgramTest : HudTest {
  EditedProgramTest() {
    showsLobbyPrompts = true;
    dismissesMessages = false;
    bind = [this](TestModule& module) { documents.Bind(module); };
    Edit("TessivarEvents", "{}");
  }
  ~EditedProgramTest() override { StopProgram(); }

  void SetUp() override {}
  void StartAtHome() { HudTest::SetUp(); }
  void Edit(const std::string& id, std::string_view json) { documents.edited[id] = Json::Parse(json); }

  EditedDocuments documents{*this};
};

}  // namespace velkor
