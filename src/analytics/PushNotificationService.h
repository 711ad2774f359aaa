// Messages that the server sends to a closed game.
#pragma once

class PushNotificationService {};
