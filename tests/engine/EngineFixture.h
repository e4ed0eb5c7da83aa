/*
 * Gives each test its own engine, which reads and keeps its data below a test folder, and collects
 * the log lines so that tests can compare them.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "LogLines.h"
#include "TestFolder.h"
#include "engine/core/Engine.h"

/// An engine without a window, with its own data folders and frames of 0.1 s.
class EngineTest : public testing::Test {
 protected:
  EngineTest() {
    // Comes before the engine, so that messages from its start are collected too.
    LogControl::AddTarget(Log);
    std::filesystem::create_directories(Folder / "data");
    EngineOptions options;
    options.DataFolder = Folder / "data";
    options.ExtraDataFolders = {Folder / "extra"};
    options.PersistentFolder = Folder / "kept";
    options.FixedFrameTime = 0.1f;
    options.IsHeadless = true;
    Game = std::make_unique<Engine>(options);
  }
  ~EngineTest() override {
    // The engine goes first, so that Log still receives what its end reports.
    Game.reset();
    LogControl::RemoveTarget(Log);
  }
  void Write(const std::string& path, const std::string& text) { WriteTo("data/" + path, text); }
  void WriteTo(const std::string& path, const std::string& text) {
    std::filesystem::create_directories((Folder / path).parent_path());
    std::ofstream(Folder / path) << text;
  }

  const std::filesystem::path Folder = MakeTestFolder();
  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
  std::unique_ptr<Engine> Game;
};
