#pragma once

#include <optional>
#include <string>

#include "framework/threading/MaintenanceTimer.h"

class AccountManager;
class GameSparksService;
class GamesparksPayload;
class ReplayLocationProfile;

/// Sends queued reports to the back end at intervals while a player is logged in. The queues are stored in
/// the account and limited in size. Part of the back end's client.
class BackgroundReports {
 public:
  BackgroundReports(AccountManager& account, const GameSparksService& session)
      : _account(account), _session(session) {}

  void Start();
  void SendInstantReplay(const ReplayLocationProfile& level, const std::string& replay);
  void SendClientLog(const GamesparksPayload& payload);

 private:
  bool CanSend() const;
  void ProcessNextReplay();
  void ProcessNextLog();

  AccountManager& _account;
  const GameSparksService& _session;
  std::optional<MaintenanceTimer> _replayTimer, _logTimer;
};
