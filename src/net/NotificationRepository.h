// What the server tells without being asked: attacks, gifts, messages. Features will listen here by kind.
#pragma once

class NotificationRepository {};
