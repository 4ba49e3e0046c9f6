-- Where a player finds gold when he has none left to play on with.
local Jobs, Player, Popup, Press = require 'market/Jobs', require 'part/Player', require 'part/Popup', require 'Press'
local Rewards, Views, Words = require 'welfare/Rewards', require 'Views', require 'part/Words'

local OutOfGold = {}

-- What to do, and the button for it with its view and perhaps tab.
local function advice()
    local can_have, pause = Rewards.Relief()
    if can_have then return 'Help waits among the rewards.', 'REWARDS', Views.Rewards end
    if Jobs.has_orders then return 'More of it is set aside for your orders at the market.', 'MY ORDERS', Views.Market, 'My work' end
    if pause > 0 then
        return ('Help comes again in %s, among the rewards, if your safe is empty by then.'):format(Words.TimeLeft(pause)), 'REWARDS', Views.Rewards
    end
    return 'There is more in your safe.', 'SAFE', Views.Safe
end

-- Asks the servers first what there is.
function OutOfGold.Tell()
    Press.Ask(function()
        Player.Avatar():GetWelfareData()
        CS.Gate.Instance:DoGetMyEmployerList()
    end, function()
        if not Player.Avatar() then return end
        local help, button, view, tab = advice()
        Popup.Sure('Out of gold', 'You have hardly any gold left. ' .. help, button, function() Views.Open(view, tab) end, 'LATER')
    end)
end

return OutOfGold
