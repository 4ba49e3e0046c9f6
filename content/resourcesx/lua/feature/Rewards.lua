local Events, Goods, OutOfGold = require 'Events', require 'part/Goods', require 'welfare/OutOfGold'
local Places, Player, Popup = require 'Places', require 'part/Player', require 'part/Popup'
local Rewards, Views, Words = require 'welfare/Rewards', require 'Views', require 'part/Words'

Views.Rewards, Views.Form = 52031, 304031

Places.Add { name = 'Rewards', icon = 'UI/Welfare/gift', side = 'Right', order = 20, view = Views.Rewards }

-- When time alone will have brought something.
local next_change = math.huge

-- The record is asked for in each new scene, together with the activities.
Events.Hear('GetWelfareData', function(data)
    if not data then return end
    Rewards.Keep(data)
    Places.SetNews('Rewards', (select(2, Rewards.News())))
    next_change = Words.Now() + Rewards.NextChange()
end)

Events.Hear('GetWelfareReward', function(_, items) Popup.Rewards(Goods.Things(items)) end)

-- A table says so itself, with the first shot that he cannot pay.
Events.Hear('NotifyBankruptcy', function(is_bankrupt)
    if is_bankrupt and not CS.NylUiMgr.Instance:GetViewActive(Views.Table) then OutOfGold.Tell() end
end)

return {
    OnLook = function()
        if Words.Now() > next_change then Player.Avatar():GetWelfareData() end
    end,
}
