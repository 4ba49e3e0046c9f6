-- ui/chat/transcript. A line is { key, sender, name, text, links }; one without a sender is the game's own. Lines differ in height, so each is
-- measured once, and only those in sight have a cell.
local Markup, Player, PlayerCard = require 'chat/Markup', require 'part/Player', require 'friend/PlayerCard'
local Popup, Words = require 'part/Popup', require 'part/Words'

local Transcript = {}
Transcript.__index = Transcript

local LEFT, RIGHT, GAP, NAME, OLDER = 20, 36, 10, 36, 84
local PAD_X, PAD_Y = 20, 11
local OTHERS, OWN = CS.Color(0.11, 0.33, 0.58, 1), CS.Color(0.07, 0.49, 0.56, 1)
local WHITE, GOLD = CS.Color(1, 1, 1, 1), CS.Color(1, 0.89, 0.48, 1)

local function follow(link)
    local avatar = Player.Avatar()
    if link.kind == 'item' then
        CS.Gate.Instance:ChatQueryItemLink(link.owner, link.guid)
    elseif link.kind == 'team' then
        Popup.Sure('Team', 'Do you want to ask this team to take you in?', 'ASK', function() avatar:ApplyJoinTeam(link.guid) end)
    else
        Popup.Sure('Group', 'Do you want to join ' .. Words.Plain(link.name, 16) .. '?', 'JOIN', function()
            avatar:GroupAcceptContactTalkInvite(link.inviter, link.guid)
        end)
    end
end

function Transcript.New(part)
    local self = setmetatable({ part = part, lines = {}, tops = {}, cells = {} }, Transcript)
    self.scroll, self.content = part:Find('Window', CS.ScrollView), part:Find('Window/Lines')
    self.ruler = part:Find('Window/Lines/Line/Words', CS.EmojiText)
    self.scroll.Scrolled:Add(function() self:Fill() end)
    return self
end

-- It follows the newest line, unless the player has scrolled away from it in the same talk. Options: talk (what tells one from another),
-- empty (the text without lines), older (asks for more).
function Transcript:Show(lines, options)
    local window, y = self.part:Find('Window').Size, self.content.AnchoredPosition.Y
    local follows = options.talk ~= self.talk or y >= self.content.Size.Y - window.Y - 40
    local kept = not follows and self:FirstInSight(y)
    local kept_key, kept_top = kept and self.lines[kept].key, kept and self.tops[kept]
    self.talk, self.width, self.lines, self.tops = options.talk, window.X, table.move(lines, 1, #lines, 1, {}), {}
    self.ruler:SetSize(self.width - 160, 40)
    local top = options.older and OLDER or GAP
    for number, line in ipairs(lines) do
        if line.measured_for ~= self.width then self:Measure(line) end
        if line.key == kept_key then y = y + top - kept_top end
        self.tops[number], top = top, top + line.height + GAP
    end
    self.part:SetActive('Window/Lines/Older', options.older)
    self.part:OnClick('Window/Lines/Older', options.older)
    self.part:Write('Empty', #lines == 0 and options.empty or '')
    self.content:SetSize(self.width, top)
    local lowest = math.max(0, top - window.Y)
    self.content:SetAnchPos(0, follows and lowest or math.min(y, lowest))
    self:Fill()
end

function Transcript:Measure(line)
    line.rich = Markup.Rich(line.text, line.links)
    self.ruler.Content = line.rich
    local size = self.ruler.PreferredSize
    line.measured_for, line.text_width, line.text_height = self.width, math.ceil(size.X), math.ceil(size.Y)
    line.height = line.text_height + (line.sender and NAME + 2 * PAD_Y or PAD_Y)
end

function Transcript:FirstInSight(y)
    for number, line in ipairs(self.lines) do
        if self.tops[number] + line.height > y then return number end
    end
end

function Transcript:Fill()
    local y, used = self.content.AnchoredPosition.Y, 0
    local bottom = y + self.part:Find('Window').Size.Y
    for number = self:FirstInSight(y) or 1, #self.lines do
        if self.tops[number] > bottom then break end
        used = used + 1
        local cell = self.cells[used] or self:NewCell()
        cell:SetActive('', true)
        cell.root:SetAnchPos(0, -self.tops[number])
        if cell.line ~= self.lines[number] then self:FillCell(cell, self.lines[number]) end
    end
    for number = used + 1, #self.cells do self.cells[number]:SetActive('', false) end
end

function Transcript:NewCell()
    local cell = self.part:Copy('Window/Lines/Line', 'Line' .. #self.cells + 1)
    self.cells[#self.cells + 1] = cell
    cell:OnClick('Name', function() PlayerCard.Open(cell.line.sender) end)
    cell:Find('Words', CS.EmojiText).onHrefClick:Add(function(name) follow(cell.line.links[tonumber(name)]) end)
    return cell
end

-- The player's own lines stand at the right.
function Transcript:FillCell(cell, line)
    local is_own, words = Player.Is(line.sender), cell:Find('Words', CS.EmojiText)
    local width = line.text_width + 2 * PAD_X
    local x = is_own and self.width - RIGHT - width or LEFT
    cell.line, words.Content, words.Color = line, line.rich, line.sender and WHITE or GOLD
    words:SetSize(self.width - 160, line.text_height)
    cell:SetActive('Name', line.sender)
    cell:SetActive('Bubble', line.sender)
    if not line.sender then return words:SetAnchPos((self.width - line.text_width) // 2, -PAD_Y // 2) end
    words:SetAnchPos(x + PAD_X, -NAME - PAD_Y)
    cell:WritePlain('Name', line.name)
    cell:Find('Name', CS.Text).Anchor = is_own and CS.TextAnchor.MiddleRight or CS.TextAnchor.MiddleLeft
    cell:Find('Name'):SetAnchPos(is_own and self.width - RIGHT - 8 - cell:Find('Name').Size.X or LEFT + 8, 0)
    cell:Find('Bubble', CS.Image).Color = is_own and OWN or OTHERS
    cell:Find('Bubble'):SetSize(width, line.text_height + 2 * PAD_Y)
    cell:Find('Bubble'):SetAnchPos(x, -NAME)
end

return Transcript
