// Which videos merges can earn is chosen anew for each day.
#pragma once

struct OfflineGame;

// At each login. By the land, and whoever has paid on that day has another list; who has earned something keeps theirs.
void ChooseTodaysVideos(OfflineGame& game);
