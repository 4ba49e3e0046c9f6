local Events, Goods, Places, Player = require 'Events', require 'part/Goods', require 'Places', require 'part/Player'
local Popup, Rewards, Views = require 'part/Popup', require 'welfare/Rewards', require 'Views'

Views.Rewards, Views.Form = 52031, 304031

Places.Add { name = 'Rewards', icon = 'UI/Welfare/gift', side = 'Right', order = 20, view = Views.Rewards }

local timer

local function stop_timer()
    if timer then CS.NylLuaUtils.RemoveTimer(timer) end
    timer = nil
end

-- The record is asked for in each new scene, together with the activities.
Events.Hear('GetWelfareData', function(data)
    if not data then return end
    Rewards.Keep(data)
    Places.SetNews('Rewards', (select(2, Rewards.News())))
    stop_timer()
    local seconds = Rewards.NextChange()
    timer = seconds and CS.NylLuaUtils.AddTimer(function()
        if Player.Avatar() then Player.Avatar():GetWelfareData() end
    end, seconds + 1, 0, 0)
end)

Events.Hear('GetWelfareReward', function(_, items) Popup.Rewards(Goods.Things(items)) end)

return { OnLogout = stop_timer }
