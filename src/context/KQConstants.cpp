#include "context/KQConstants.h"

const std::vector<KQConstants::GameSparksConstants::Env>& KQConstants::GameSparksConstants::Envs() {
  // Page for shared wins. Parameters: language, level, mode, and id of the post.
  const std::string page = "https://play.example.com/won?language={0}&level={1}&mode={2}&post={3}";
  static const std::vector<Env> envs = {{ServerEnvironment::Dev, "", "", true, page},
                                        {ServerEnvironment::Qa, "", "", true, page},
                                        {ServerEnvironment::Stage, "", "", true, page},
                                        {ServerEnvironment::Prod, "", "", false, page},
                                        {ServerEnvironment::Experiments, "", "", true, page}};
  return envs;
}
