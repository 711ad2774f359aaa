// Audits: what has moved, come and gone on the merge board and in the backpack.
#pragma once

#include "net/AuditChange.h"
#include "schema/board_audits.h"

using UseItemAuditChange = AuditChange<UseItemAudit, GameAuditChangeType::UseItem>;
using GenerateMergeItemsAuditChange = AuditChange<GenerateMergeItemsAudit, GameAuditChangeType::GenerateMergeItems>;
using SellItemAuditChange = AuditChange<SellItemAudit, GameAuditChangeType::SellItem>;
using MoveOrGenerateMergeItemsAuditChange =
    AuditChange<MoveOrGenerateMergeItemsAudit, GameAuditChangeType::MoveOrGenerateMergeItems>;
using StartMergeItemCooldownAuditChange =
    AuditChange<StartMergeItemCooldownAudit, GameAuditChangeType::StartMergeItemCooldown>;
using RemoveMergeItemCooldownAuditChange =
    AuditChange<RemoveMergeItemCooldownAudit, GameAuditChangeType::RemoveMergeItemCooldown>;
using ResetGeneratorCooldownAuditChange =
    AuditChange<ResetGeneratorCooldownAudit, GameAuditChangeType::ResetGeneratorCooldown>;
using BubblePayToBreakAuditChange = AuditChange<BubblePayToBreakAudit, GameAuditChangeType::BubblePayToBreak>;
using BubbleExpireToTransformAuditChange =
    AuditChange<BubbleExpireToTransformAudit, GameAuditChangeType::BubbleExpireToTransform>;
using PurchaseInventorySlotAuditChange =
    AuditChange<PurchaseInventorySlotAudit, GameAuditChangeType::PurchaseInventorySlot>;
