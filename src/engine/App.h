// The program around the scene: window or not, folders, clock. One at a time; a test may open one after the other.
//
//     App app({.assetsFolder = "assets", .dataFolder = folder, .window = false});
//     app.GetScene().Root().AddChild("First")->Add<Game>();
//     app.Step(1.0 / 60);
#pragma once

#include <memory>
#include <string>

#include "engine/scene/Scene.h"

class PointerInput;
class Renderer;
class Window;

struct AppSettings {
    std::string assetsFolder, dataFolder;
    int width = 1080, height = 1920;  // pixels; a window may leave both at 0: as large as the display allows
    bool window = false;              // false: no display is needed
    bool pictures = false;            // without a window: draw all the same, so that pictures can be taken
    std::string icon;                 // of the window: a sprite
    bool sound = false;
    uint64_t seed = 0;  // 0: another one each time
};

class App {
public:
    explicit App(const AppSettings& settings);
    ~App();

    Scene& GetScene() { return scene; }
    PointerInput& Pointer() { return *pointer; }

    void Step(double seconds);  // a whole frame but for drawing; begins with what other threads have handed over
    bool Draw();                // false: the picture has not changed
    bool CanSavePictures() const { return renderer != nullptr; }
    void SavePicture(const std::string& pngFile);
    void SavePictureOf(const Object& element, const std::string& pngFile);
    int Run();  // the window's loop, until it is closed

private:
    void StartRenderer();
    Renderer& RendererForPictures();

    struct AtTheEnd {  // outlives the scene, which may still store something as it goes
        ~AtTheEnd();
    } atTheEnd;
    Scene scene;
    std::unique_ptr<PointerInput> pointer;
    std::unique_ptr<Window> window;
    std::unique_ptr<Renderer> renderer;
    bool hasQuit = false;
};
