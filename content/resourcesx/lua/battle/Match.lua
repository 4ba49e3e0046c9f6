-- The course of a match in arena or dome: its clock, who is left, the skill to choose, and the end.
local Goods, Player, Views, Words = require 'part/Goods', require 'part/Player', require 'Views', require 'part/Words'

local Match = {}
Match.__index = Match

local PLACES = { 'Victory!', 'Second place', 'Third place', 'Fourth place' }
local ENTERING, PREPARE, FIGHTING, END = 0, 1, 2, 3

-- The arena does not name its states: it waits for longer than it counts down, and fights for longer still.
local function state_of(seconds, before)
    if seconds > 60 then return FIGHTING end
    if before == FIGHTING then return END end
    return before and PREPARE or ENTERING
end

local function kills(count)
    return count == 1 and '1 kill' or count .. ' kills'
end

function Match.New(view)
    local self = setmetatable({ view = view, choice = view.parts:At('Choice'), left = 0 }, Match)
    view:Hear('BhvArenaMatchState', function(_, seconds) self:SetState(state_of(seconds, self.state), seconds) end)
    view:Hear('DomeStateSync', function(_, state, seconds) self:SetState(state, seconds) end)
    view:Hear('ArenaPersonMemberChange', function(_, count) self.left = count end)
    view:Hear('DomeLastPlayerCount', function(_, count) self.left = count end)
    view:Hear('ArenaPoisonChange', function() view:Announce('Beware of the jellies!') end)
    view:Hear('ArenaSkillChoiceChange', function() self:Offer() end)
    view:Hear('ArenaSettle', function(_, result)
        local things = { { Goods.Gold, result.GoldNum } }
        for _, item in ipairs(result.AwardItems) do things[#things + 1] = { item.ItemId, item.ItemCount } end
        self:End(PLACES[result.Rank] or PLACES[#PLACES], kills(result.KillCount), { { name = 'Your prize', things = things } }, result.AutoLeaveSec)
    end)
    view:Hear('DomeFinishSync', function(_, result)
        local rows = { { name = 'Rank ' .. result.Rank }, { name = kills(result.KillCount) } }
        self:End(self.state == END and 'You held out!' or 'Overrun', Words.Number(result.Score) .. ' points', rows, result.AutoLeaveSec)
    end)
    return self
end

function Match:SetState(state, seconds)
    self.state, self.ends_at = state, Time.Now + seconds
    if state == FIGHTING then self.view:Announce('Fight!') end
end

function Match:Goal()
    if self.state == PREPARE then return 'Get ready: ' .. math.max(1, math.ceil(self.ends_at - Time.Now)) end
    if self.state == FIGHTING then return ('%d standing  ·  %s'):format(self.left, Words.TimeLeft(self.ends_at - Time.Now)) end
    return self.state == END and 'The match is over' or 'Waiting for the others…'
end

function Match:Offer()
    local avatar = Player.Avatar()
    local choices = avatar.BasisSkill.ArenaSkillChoices
    self.choice:SetActive('', #choices > 0)
    if #choices == 0 then return end
    for number = 1, 2 do
        local id, row = number <= #choices[0] and choices[0][number - 1], self.choice:At('Skill' .. number)
        local level = id and CS.Config_UnitsSkillBasis.GetData(id)
        local skill = level and CS.Config_UnitsSkill.GetData(level.SkillId)
        row:SetActive('', skill)
        if skill then
            row:Picture('Icon', skill.SkillIcon)
            row:Write('Name', skill.SkillName)
            row:Write('About', skill.SkillDes)
            row:OnClick('', function() avatar:OnArenaSwapSkill(id, CS.ZqSkillBtnType.ArenaA.Value) end)
        end
    end
    self.choice:Button('Pass', 'NEITHER', function() avatar:OnArenaGiveUpSkillChoice() end)
end

function Match:End(title, summary, rows, seconds)
    self.choice:SetActive('', false)
    self.view:After(1, function() Views.Open(Views.Outcome, { title = title, summary = summary, rows = rows, seconds = seconds - 1 }) end)
end

return Match
