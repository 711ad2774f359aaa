// What this device remembers of the player beside the record.
#pragma once

class LocalPlayerDataStore {};
