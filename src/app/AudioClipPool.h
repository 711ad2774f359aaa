// Sounds by name.
#pragma once

class AudioClipPool {};
