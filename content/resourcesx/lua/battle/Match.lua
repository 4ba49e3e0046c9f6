-- The course of a match in arena or dome: its clock, who is left, the skill to choose, and the end.
local Fight, Goods = require 'battle/Fight', require 'part/Goods'
local Player, Views, Words = require 'part/Player', require 'Views', require 'part/Words'

local Match = {}
Match.__index = Match

local PLACES = { 'Victory!', 'Second place', 'Third place', 'Fourth place' }
local State = CS.ZqChaosArenaState
local PREPARE, FIGHTING, END = State.Prepare.Value, State.Fighting.Value, State.End.Value

-- How the match stands. The servers may tell it while the scene still loads.
local course = {}

function Match.SetState(state, seconds)
    course.state, course.began_at, course.ends_at = state, Time.Now, Time.Now + seconds
end

function Match.SetLeft(count) course.left = count end

local function fill_skill(cell, id)
    local skill = CS.Config_UnitsSkill.GetData(CS.Config_UnitsSkillBasis.GetData(id).SkillId)
    cell:Picture('Icon', skill.SkillIcon)
    cell:Write('Name', skill.SkillName)
    cell:Write('About', skill.SkillDes)
    cell:OnClick('', function() Player.Avatar():OnArenaSwapSkill(id, CS.ZqSkillBtnType.ArenaA.Value) end)
end

function Match.New(view)
    local self = setmetatable({ view = view, choice = view:At('Choice') }, Match)
    self.skills = self.choice:List('List', fill_skill)
    self.choice:Button('Pass', 'NONE', function() Player.Avatar():OnArenaGiveUpSkillChoice() end)
    view:Hear('ArenaPoisonChange', function(_, monsters)
        if #monsters > 0 then view:Announce('Beware of the jellies!') end
    end)
    view:Hear('ArenaSkillChoiceChange', function() self:Offer() end)
    view:Hear('ArenaSettle', function(_, result)
        local things = { { Goods.Gold, result.GoldNum } }
        for _, item in ipairs(result.AwardItems) do things[#things + 1] = { item.ItemId, item.ItemCount } end
        self:End(PLACES[result.Rank] or 'Place ' .. result.Rank, Words.Several(result.KillCount, 'kill'), { { name = 'Your prize', things = things } },
            result.AutoLeaveSec)
    end)
    view:Hear('DomeFinishSync', function(_, result)
        local captain, rows = Player.Unit(), { { name = 'Rank ' .. result.Rank }, { name = Words.Several(result.KillCount, 'kill') } }
        self:End(captain and captain.IsAlive and 'You held out!' or 'Overrun', Words.Number(result.Score) .. ' points', rows, result.AutoLeaveSec)
    end)
    return self
end

function Match.IsFought(row)
    return row.SceneType == CS.ZqSceneType.PvpScene or row.SceneType == CS.ZqSceneType.Dome
end

function Match.Forget() course = {} end

function Match.IsOver() return course.state == END end

function Match:Goal()
    if self.state ~= course.state and course.state == FIGHTING then self.view:Announce('Fight!') end
    self.state = course.state
    if self.state == PREPARE then return 'Get ready: ' .. math.max(1, math.ceil(course.ends_at - Time.Now)) end
    if self.state == FIGHTING then
        local score = self.view.row.SceneType == CS.ZqSceneType.Dome and ('%s points  ·  '):format(Words.Number(self:Score())) or ''
        return ('%s%d standing  ·  %s'):format(score, course.left or 0, Words.TimeLeft(course.ends_at - Time.Now))
    end
    return self.state == END and 'The match is over' or 'Waiting for the others…'
end

-- The servers tell it only at the end.
function Match:Score()
    return Fight.Scene().Kills * Fight.KILL_POINTS + math.floor(Time.Now - course.began_at) * Fight.SECOND_POINTS
end

-- Each offer is a list of skills. The servers say which are left after a choice.
function Match:Offer()
    local skills = {}
    for _, offer in ipairs(Player.Avatar().BasisSkill.ArenaSkillChoices) do
        for _, id in ipairs(offer) do
            if CS.Config_UnitsSkillBasis.HasData(id) then skills[#skills + 1] = id end
        end
    end
    self.choice:SetActive('', #skills > 0)
    self.skills:Show(skills)
end

function Match:End(title, summary, rows, seconds)
    self.choice:SetActive('', false)
    self.view:After(1, function() Views.Open(Views.Outcome, { title = title, summary = summary, rows = rows, seconds = seconds - 1 }) end)
end

return Match
