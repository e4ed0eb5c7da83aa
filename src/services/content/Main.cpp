/*
 * Runs one command that offers or withdraws a bundle in an online folder, and tells the caller by
 * the exit status whether it worked. The JSON files of a folder are parsed before it is published,
 * so a malformed one ends the run with nothing offered. Exceptions from these steps end in `main`,
 * which prints them to stderr.
 */
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>

#include "framework/core/Json.h"
#include "framework/resources/TextResources.h"
#include "services/content/BundlePublisher.h"

namespace {

/// Throws at a slip of the hand that all players would get.
void CheckTexts(const std::filesystem::path& folder) {
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ".json") continue;
    try {
      ParseJson(TextResources::ReadFile(file.path()).value_or(""));
    } catch (const JsonError& error) {
      throw std::invalid_argument(file.path().string() + ": " + error.what());
    }
  }
}

}  // namespace

/// The program behind tools/make-bundle.
int main(int count, char** texts) {
  // The count includes the program's own name: 3 withdraws, 4 publishes with priority 0, and 5
  // takes the priority from the last text.
  if (count < 3 || count > 5) {
    std::fputs(
        "make-bundle ONLINE NAME FOLDER [PRIORITY]  offers the files of a folder, which is laid out as data/ "
        "is, to all\n"
        "                                           games with that online folder\n"
        "make-bundle ONLINE NAME                    withdraws the bundle\n",
        stderr);
    return EXIT_FAILURE;
  }
  try {
    const BundlePublisher publisher(texts[1]);
    if (count == 3) {
      publisher.Withdraw(texts[2]);
    } else {
      CheckTexts(texts[3]);
      publisher.Publish(texts[2], texts[3], count == 5 ? std::atoi(texts[4]) : 0);
    }
    std::printf("%s is %s\n", texts[2], count == 3 ? "withdrawn" : "offered");
    return EXIT_SUCCESS;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
  }
}
