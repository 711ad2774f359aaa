// The device that the game runs on: who it is, and what it does for the game. Tests and developers can change its
// answers with the operations at the end.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Geometry.h"

namespace System {

std::string DeviceId();  // made at the first start and the same ever after
std::string DeviceModel();
std::string OsName();
std::string AppVersion();
std::string ProgramFolder();  // where the program itself lies, however it was started; without a separator at its end
std::string Language();       // as "en" or "th"; Chinese is "zh-Hant" (traditional) or "zh-Hans"

bool IsOnline();            // whether any network leads out of the device
std::string NetworkName();  // for logs: "eth0", or "none"

// Shows a web page, or begins a mail, outside the game. False: not an http, https or mailto address, or no display.
bool OpenAddress(const std::string& address);
std::string Clipboard();
void SetClipboard(const std::string& text);
void Quit();  // at the end of the frame, as if the player had closed the window
bool HasQuit();

// Links that lead into the game. One that comes while it runs is raised as an event; on a desktop, that is a file named
// "link" in the device folder.
std::string LaunchLink();  // the one that started the game or came before anybody heard of it, or empty
Event<std::string>& OnLink();

// In screen pixels, origin at the bottom left. The event tells when the size or the safe area has changed.
Vec2 ScreenSize();
Rect SafeArea();  // what no notch, rounded corner or system bar covers
Event<>& OnScreenChanged();

// ---- The other side: the engine, tests, developers
void BeginRun();
void BeginFrame();
void SetScreenSize(Vec2 pixels);
void SetScreenEdges(Insets covered);  // in pixels; to see a screen as on a phone with a notch
void SetLaunchLink(std::string link);
void SetOnline(std::optional<bool> online);                              // empty: as it is
void SetOpener(std::function<bool(const std::string& address)> opener);  // empty: the real one

}  // namespace System
