local Events, Forms, Goods, OutOfGold = require 'Events', require 'welfare/Forms', require 'part/Goods', require 'welfare/OutOfGold'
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

-- The prizes of the lucky dip, by the index that the reply names.
local prizes = {}

Events.Hear('FetchDailyLuckyDipInfo', function(list)
    for _, prize in ipairs(list) do prizes[prize.Index] = { prize.ItemId, prize.ItemNum } end
end)

-- The open window tells it by itself, once its light has come to rest.
Events.Hear('DailyLuckyDip', function(index)
    if not Views.IsOpen(Views.Rewards) then Popup.Rewards({ prizes[index] }, 'Lucky you') end
end)

Events.Hear('BindIntroducer', Forms.OnIntroducer)
Events.Hear('BindOpenAccount', Forms.OnAccount)

-- An open form says by itself why it was refused.
for _, event in ipairs(Forms.ANSWERS) do
    Events.Hear(event, function(ret)
        if not Views.IsOpen(Views.Form) then Popup.Refused(ret) end
    end)
end

-- A table says so itself, with the first shot that he cannot pay.
Events.Hear('NotifyBankruptcy', function(is_bankrupt)
    if is_bankrupt and not Views.IsOpen(Views.Table) then OutOfGold.Tell() end
end)

return {
    OnLook = function()
        if Words.Now() > next_change then Player.Avatar():GetWelfareData() end
    end,
}
