// Sells the products of the device's store.
#pragma once

class Purchaser {};
