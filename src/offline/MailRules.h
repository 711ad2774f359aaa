// The letters that the server keeps for a player.
#pragma once

struct OfflineGame;

void WelcomeByMail(OfflineGame& game);    // who has just come
void BringWeeklyMail(OfflineGame& game);  // at each login; takes away what is out of date
