#pragma once

class BackEnd;

/// The back end's side of players' requests about their data. Answers them at once: a copy becomes a page in
/// the folder that games share, and what is to be forgotten is deleted there, whoever keeps it.
class PrivacyDesk {
 public:
  static void Open(BackEnd& backEnd);
};
