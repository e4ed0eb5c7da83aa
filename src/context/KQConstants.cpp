/*
 * Defines the constants that can't stay in the header: the page address that the build passes in
 * and the table of back-end settings.
 */
#include "context/KQConstants.h"

const char* const KQConstants::AppURL = GAME_PAGE;

const std::vector<KQConstants::GameSparksConstants::Env>& KQConstants::GameSparksConstants::Envs() {
  // The page that a shared win leads to. Host, API key and credential are deployment settings.
  const std::string host = "https://play.example.com", key, credential;
  const std::string page = host + "/callback/" + key + "/feed_share/" + credential +
                           "?language={0}&levelNumber={1}&levelMode={2}&nonce={3}";
  // Built on the first call and returned by reference from then on. A row's position equals its
  // enum value, for example Prod = 3 is the fourth row, so keep both in step.
  static const std::vector<Env> envs = {{ServerEnvironment::Dev, "", "", true, page},
                                        {ServerEnvironment::Qa, "", "", true, page},
                                        {ServerEnvironment::Stage, "", "", true, page},
                                        {ServerEnvironment::Prod, "", "", false, page},
                                        {ServerEnvironment::Experiments, "", "", true, page}};
  return envs;
}
