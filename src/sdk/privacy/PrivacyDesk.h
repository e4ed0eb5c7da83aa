#pragma once

class BackEnd;

/// Back-end handler for requests about personal data. Answers immediately: a copy is written as a page to the
/// shared folder, and deletions include the player's data in the tables of all services.
class PrivacyDesk {
 public:
  static void Open(BackEnd& backEnd);
};
