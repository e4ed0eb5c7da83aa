/*
 * Keeps one social session as a two-line text file, with the user id first and the token's text
 * second. Saving without a session leaves an earlier file untouched.
 */
#include "debug/DevToken.h"

#include "engine/core/Engine.h"
#include "framework/core/Text.h"
#include "framework/storage/Disk.h"
#include "sdk/social/SocialNetwork.h"

DevToken::DevToken(SocialNetwork& network)
    : _network(network), _file(Engine::Current().Options().PersistentFolder + "/facebook_dev_token.txt") {}

bool DevToken::Exists() const {
  return Disk::Local()->Exists(_file);
}

void DevToken::Save() const {
  const auto& token = _network.CurrentAccessToken();
  if (!token) return;
  const std::string text = token->UserId + "\n" + token->Text;
  Disk::Local()->Write(_file, Bytes(text.begin(), text.end()));
}

void DevToken::Load() const {
  if (!Exists()) return;
  const Bytes kept = Disk::Local()->Read(_file);
  const auto lines = Split(std::string(kept.begin(), kept.end()), '\n');
  // The session takes the token's text first, so the lines are swapped. A file with another number
  // of lines is ignored.
  if (lines.size() == 2) _network.Keep(SocialToken{lines[1], lines[0]});
}

void DevToken::Delete() const {
  if (Exists()) Disk::Local()->Delete(_file);
}
