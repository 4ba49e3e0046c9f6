local Lists, Player, PlayerCard = require 'Lists', require 'part/Player', require 'friend/PlayerCard'
local Tasks, Window, Words = require 'task/Tasks', require 'part/Window', require 'part/Words'

local RankView = {}

local Rank, Pool = CS.ZqRankType, CS.ZqPrizePoolRankType

-- Each kind with its number and, if it has one, its caption. Some are counted in gold.
local RANKS = {
    { 'Level', Rank.Level, 'The most seasoned captains' },
    { 'Strength', Rank.AllFightForce, 'By level and equipment' },
    { 'Gold', Rank.GambleGold, 'The gold that they carry', is_gold = true },
    { 'Stakes', Rank.Consumption, 'All the gold that they have fired', is_gold = true },
    { 'Envelopes', Rank.Redpacket, 'All the envelopes that they have got' },
    { 'Homes', Rank.HomelandWorth, 'What their homes are worth', is_gold = true },
    { 'Prosperity', Rank.HomelandProsperity, 'How their homes prosper' },
    { 'Guilds', Rank.Family, 'The presidents, by the levels of all their members' },
}
local POOLS = {
    { 'Gold: day', Pool.WinGoldDaily, is_gold = true }, { 'Gold: week', Pool.WinGoldWeekly, is_gold = true },
    { 'Envelopes: day', Pool.RedpacketDaily }, { 'Envelopes: week', Pool.RedpacketWeekly },
}
local METALS = { CS.Color(1, 0.8, 0.22, 1), CS.Color(0.8, 0.88, 0.96, 1), CS.Color(0.92, 0.58, 0.32, 1) }

local function value_of(row, kind)
    return kind.is_gold and Words.Gold(row.Value) or Words.Number(row.Value)
end

local function fill(cell, line)
    cell:SetActive('Disc', METALS[line.place])
    if METALS[line.place] then cell:Find('Disc', CS.Image).Color = METALS[line.place] end
    cell:SetActive('Chosen', Player.Is(line.guid))
    cell:Write('Place', line.place)
    cell:Head('Head', line.photo)
    cell:WritePlain('Name', line.name)
    cell:WritePlain('Note', line.note)
    cell:Write('Value', line.value or '')
    cell:OnClick('', function() PlayerCard.Open(line.guid) end)
end

function RankView:OnInit()
    self.panel = Window.New(self, 'Ranks')
    self.tabs = self.panel:Tabs('Tabs', { 'The best', 'Prize pools' }, function() self:Ask() end)
    self.best, self.pools = self:NewBoard('Thebest', RANKS), self:NewBoard('Prizepools', POOLS)
    self:Hear('RankList', self.OnRanks)
    self:Hear('PrizePoolRankTask', self.OnPool)
end

function RankView:NewBoard(path, kinds)
    local part = self.panel:At(path)
    part:SetActive('Own', false)
    part:Write('Caption', '')
    return {
        part = part,
        list = part:List('List', fill),
        kinds = part:Tabs('Kinds', Lists.Map(kinds, function(kind) return kind[1] end), function() self:Ask() end),
    }
end

function RankView:OnShow()
    Tasks.OnSeen(self.id)
    self:Ask()
    self:Every(1, self.CountDown)
end

function RankView:Ask()
    self.pool, self.shows_last = nil, false
    if self.tabs.number == 1 then return CS.Gate.Instance:RequestRankList(RANKS[self.best.kinds.number][2]) end
    CS.Gate.Instance:RequestPrizeRankList(POOLS[self.pools.kinds.number][2].Value)
end

function RankView:ShowLines(board, lines)
    local avatar = Player.Avatar()
    local own = { guid = avatar.Guid, place = '–', name = avatar.Nickname, photo = avatar.Photo, note = 'Not on this list' }
    for _, line in ipairs(lines) do
        if Player.Is(line.guid) then own = line end
    end
    board.list:Show(lines, self.shows_last and 'Nobody won a prize last time.' or 'Nobody is on this list yet. The first place is free!')
    if #lines > 0 then board.list:Reveal(1) end
    board.part:SetActive('Own', true)
    fill(board.part:At('Own'), own)
end

function RankView:OnRanks(type, rows)
    local kind, lines = RANKS[self.best.kinds.number], {}
    if type ~= kind[2] then return end
    for _, row in ipairs(rows) do
        lines[#lines + 1] = { guid = row.RoleGuid, place = row.Rank, name = row.NickName, photo = row.Photo, note = row.FamilyName, value = value_of(row, kind) }
    end
    self.best.part:Write('Caption', kind[3])
    self:ShowLines(self.best, lines)
end

local function prize_lines(rows, kind)
    local lines = {}
    for _, row in ipairs(rows) do
        lines[#lines + 1] = {
            guid = row.RoleGuid, place = row.Rank, name = row.RoleName, photo = row.HeadImgUrl, value = value_of(row, kind),
            note = row.Prize > 0 and ('Prize: %s gold (%s)'):format(Words.Gold(row.Prize), row.PrizePercent) or '',
        }
    end
    return lines
end

function RankView:OnPool(type, gold, seconds, rows, last_rows)
    local kind = POOLS[self.pools.kinds.number]
    if type ~= kind[2].Value then return end
    self.pool = { gold = gold, ends = Words.Now() + math.max(1, seconds), lines = prize_lines(rows, kind), last_lines = prize_lines(last_rows, kind) }
    self:ShowPool()
end

function RankView:ShowPool()
    self:ShowLines(self.pools, self.shows_last and self.pool.last_lines or self.pool.lines)
    self.pools.part:Button('Turn', self.shows_last and 'THIS TIME' or 'LAST TIME', function()
        self.shows_last = not self.shows_last
        if self.pool then self:ShowPool() end
    end)
    self:CountDown()
end

function RankView:CountDown()
    if not self.pool then return end
    local left = self.pool.ends - Words.Now()
    if left < 0 then return self:Ask() end
    self.pools.part:Write('Caption', self.shows_last and 'The prizes go out by mail.'
        or ('<color=#ffe27a>%s gold</color> for those who win most  ·  ends in %s'):format(Words.Gold(self.pool.gold), Words.TimeLeft(left)))
end

return RankView
