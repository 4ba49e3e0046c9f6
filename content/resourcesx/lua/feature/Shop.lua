local Events, Identity, Lists, Places, Player = require 'Events', require 'shop/Identity', require 'Lists', require 'Places', require 'part/Player'
local Popup, Room, Views, Words = require 'part/Popup', require 'table/Room', require 'Views', require 'part/Words'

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

-- A table says so itself, with the first shot that he cannot pay.
Events.Hear('NotifyBankruptcy', function(is_bankrupt)
    if not is_bankrupt or CS.NylUiMgr.Instance:GetViewActive(Views.Table) then return end
    Views.Open(Views.Prompt, 'Out of gold', 'Your gold has run out. Help waits among the rewards.', 'REWARDS', 'LATER',
        function() Views.Open(Views.Rewards) end)
end)

Events.Hear('RoleChangeInfoTask', function(ret, name)
    if ret > 0 then return Identity.Rename(Words.Refusal(ret)) end
    Popup.Tip(('Your name is %s now.'):format(Words.Plain(name)))
end)

Events.Hear('AccountWealthMigrateTask', function(ret)
    if not Popup.Refused(ret) then Popup.Tip('Your wealth has been moved.') end
end)

Events.Hear('GambleSyncTask', function(avatar, seat)
    if avatar.IsPlayer then Room.energy = seat.GoldConsume end
end)

-- The record of rewards comes with each new scene and each new day.
Events.Hear('GetWelfareData', ask_for_cards)
