local Goods, Offer, Popup, Rewards = require 'part/Goods', require 'task/Offer', require 'part/Popup', require 'welfare/Rewards'
local Config, Player = require 'part/Config', require 'part/Player'

local SignInPage = {}
SignInPage.__index = SignInPage

local function fill(cell, row)
    local count = Rewards.data.SignInData.Count
    cell:Write('Day', 'Day ' .. row.DayCount)
    cell:Items('Things', Offer.Reward(row.SignReward))
    cell:Find('Things', CS.Group).Alpha = row.DayCount <= count and 0.35 or 1
    cell:SetActive('Done', row.DayCount <= count)
    cell:SetActive('Chosen', row.DayCount == count + 1 and not Rewards.HasSignedIn())
end

function SignInPage.New(part)
    return setmetatable({ part = part, days = part:List('Days', fill) }, SignInPage)
end

function SignInPage:Show()
    local part, avatar, round, bonus = self.part, Player.Avatar(), Rewards.data.SignInData, Rewards.Bonus()
    local cost = Config.Rows(CS.Config_AdditionalSignInCost)[round.AdditionalCount + 1]
    local has_signed, missed = Rewards.HasSignedIn(), cost and round.AdditionalLeft or 0
    self.days:Show(Config.Rows(CS.Config_NewSign))
    part:SetActive('Bonus', bonus)
    if bonus then Offer.Fill(part:At('Bonus'), bonus) end
    part:Button('Sign', has_signed and 'SIGNED IN' or 'SIGN IN', not has_signed and function() avatar:WelfareSignIn() end)
    part:Write('Note', missed > 0 and ('Missed days that you can make up: %d'):format(missed)
        or has_signed and 'See you tomorrow! A day that you miss can be made up for gems.' or 'Sign in every day: the gifts grow through the week.')
    part:SetActive('MakeUp', missed > 0)
    part:SetActive('Price', missed > 0)
    if missed < 1 then return end
    local price = cost.ExtraSignInCost
    part:Price('Price', Goods.Gems, price, avatar.GambleGem)
    part:Button('MakeUp', 'MAKE UP', function()
        Popup.Buy({ verb = 'Make up', thing = 'a missed day', price = price, currency = Goods.Gems }, function() avatar:AdditionalSignIn() end)
    end)
end

return SignInPage
