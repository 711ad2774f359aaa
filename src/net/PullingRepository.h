// What the next request asks the server for beside its own subject.
#pragma once

class PullingRepository {};
