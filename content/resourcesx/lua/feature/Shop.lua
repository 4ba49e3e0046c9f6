local Events, Goods, Identity, Lists, Places = require 'Events', require 'part/Goods', require 'shop/Identity', require 'Lists', require 'Places'
local Player, Popup, Room, Views, Words = require 'part/Player', require 'part/Popup', require 'table/Room', require 'Views', require 'part/Words'

Places.Add { name = 'Shop', icon = 'UI/Store/store', side = 'Right', order = 10, view = Views.Shop }

local function product_name(id)
    local product = CS.Config_Recharge.GetData(id)
    return product and product.ItemName or 'your purchase'
end

local function ask_for_cards()
    Player.Avatar():GetChargePrivilegeInfo()
end

Events.Hear('ChargePrivilegeInfoTask', function(_, cards)
    Places.SetNews('Shop', Lists.Count(cards, function(card) return card.Receivable end))
end)

Events.Hear('RolePayTask', function(id, order, ret, address)
    if Popup.Refused(ret) then return end
    local rest = address == '' and 'It cannot be paid on this device, and nothing was charged.' or 'It can be paid at ' .. Words.Plain(address, 120)
    Views.Open(Views.Prompt, 'Order made', ('Order %s for %s is open. %s'):format(Words.Plain(order), product_name(id), rest), 'OK')
end)

Events.Hear('PayCompleteTask', function(id)
    Popup.Tip(('Paid and delivered: %s. Thank you!'):format(product_name(id)))
    ask_for_cards()
end)

Events.Hear('ChargePrivilegeRewardTask', function(ret, _, rewards)
    if not Popup.Refused(ret) then Popup.Rewards(Goods.Things(rewards)) end
end)

-- None for a prize that the table does not know: it has been given, but cannot be shown.
local function prize(id, index, count)
    local dip = CS.Config_DrawReward.GetData(id)
    local unit = dip and index >= 0 and index < #dip.Member.Unit and dip.Member.Unit[index]
    return unit and { unit.ItemId, count or unit.ItemNum } or nil
end

Events.Hear('ItemLuckyTask', function(id, results)
    Popup.Rewards(Lists.Map(results, function(result) return prize(id, result.Index, result.Count) end))
end)

Events.Hear('CoralDrawTask', function(ret, id, index)
    if not Popup.Refused(ret) then Popup.Rewards({ prize(id, index) }) end
end)

Events.Hear('RedPacketDrawTask', function(ret, id, count)
    if Popup.Refused(ret) then return end
    local envelope = CS.Config_ObtainEnvelope.GetData(id)
    -- A table tells by itself what is left.
    if envelope and Room.energy and not Room.Row() then Room.energy = Room.energy - envelope.Consumption end
    Popup.Rewards({ { Goods.Envelopes, count } })
end)

Events.Hear('RedPacketConvertTask', function(ret, id)
    local offer = CS.Config_RedeemEnvelope.GetData(id)
    if not Popup.Refused(ret) and offer then Popup.Rewards({ { offer.RedeemProp, offer.RedeemNum } }) end
end)

Events.Hear('RoleChangeInfoTask', function(ret, name)
    if ret > 0 then return Identity.Rename(Words.Refusal(ret)) end
    Popup.Tip(('Your name is %s now.'):format(Words.Plain(name)))
end)

Events.Hear('AccountWealthMigrateTask', function(ret)
    if not Popup.Refused(ret) then Popup.Tip('Your wealth has been moved.') end
end)

-- The record of rewards comes with each new scene and each new day.
Events.Hear('GetWelfareData', ask_for_cards)
