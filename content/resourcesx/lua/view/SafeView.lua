-- The gold safe. It asks for the password at every visit. Whether there is one yet, the refusal to tell its gold says: that counts as no try.
local Config, Goods, Ledger, Lists = require 'part/Config', require 'part/Goods', require 'part/Ledger', require 'Lists'
local Player, Popup, Window, Words = require 'part/Player', require 'part/Popup', require 'part/Window', require 'part/Words'

local SafeView = {}

local NO_PASSWORD, LOCKED, INCOMING, STEP = 651, 652, 1, 1000
local TABS = { 'Gold', 'Transfer', 'Records', 'Password' }
local SECRETS = { 'Locked/Password', 'Password/Old', 'Password/New', 'Password/Again', 'Password/Code' }

local function gold(amount)
    return Words.Gold(amount) .. ' gold'
end

local function transfer_entry(record)
    local is_incoming = record.InOrOut == INCOMING
    return {
        item = Goods.Gold, note = Words.Ago(record.Timestamp), price = record.Amount,
        title = (is_incoming and '<color=#5ce08a>From</color> ' or '<color=#ff9b9b>To</color> ') .. Words.Plain(record.NickName),
    }
end

function SafeView:OnInit()
    local panel = Window.New(self, 'Safe', { money = true })
    self.panel, self.ledger, self.kept = panel, Ledger.New(self, panel:At('Records')), 0
    self.tabs = panel:Tabs('Tabs', TABS, function() self:OnTab() end)
    self.moved, self.sent = panel:Amount('Gold/Amount', function() self:ShowButtons() end, true), panel:Amount('Transfer/Amount', nil, true)
    panel:Button('Locked/Confirm', 'OPEN', function() self:Unlock() end)
    panel:Button('Locked/Choose', 'SET A PASSWORD', function() self:Become('choosing') end)
    panel:Button('Password/Confirm', 'SAVE', function() self:SetPassword() end)
    -- Enter presses the page's button, so that it asks once, too.
    for field, button in pairs { ['Locked/Password'] = 'Locked/Confirm', ['Transfer/Name'] = 'Transfer/Confirm', ['Password/Again'] = 'Password/Confirm' } do
        self:Field(field).Submitted:Add(function() panel:Find(button, CS.Button):Click() end)
    end
    self:Field('Password/Old').Submitted:Add(function() self:Field('Password/New'):Select() end)
    self:Field('Password/New').Submitted:Add(function() self:Field('Password/Again'):Select() end)
    self:Hear('LoginWarehouse', self.OnUnlocked)
    self:Hear('ModifyWarehousePassword', self.OnPassword)
    self:Hear('WarehouseInfo', self.OnInfo)
    self:Hear('WarehouseOperation', self.OnMoved)
    self:Hear('QueryRoleTask', self.OnFound)
    self:Hear('WarehouseTransfer', function() Player.Avatar():OnWarehouseFetchInfo() end)
    self:Hear('WarehouseTransferRecord', self.OnRecords)
    -- Mail is how he learns of a transfer.
    self:Hear('NewMailRecieved', function() if self.state == 'open' then Player.Avatar():OnWarehouseFetchInfo() end end)
end

function SafeView:OnShow()
    self:Become('locked')
    self.panel:SetActive('Locked/Choose', false)
    Player.Avatar():OnWarehouseFetchInfo()
end

function SafeView:OnHide()
    self.state = nil
    self:Forget()
end

function SafeView:Field(path)
    return self.panel:Find(path, CS.InputField)
end

-- No password stays in a field.
function SafeView:Forget()
    for _, path in ipairs(SECRETS) do self:Field(path).Content = '' end
    self.first_password = nil
end

-- 'new' without a password, 'locked' or 'open'; 'choosing' a password where the server does not say whether there is one.
function SafeView:Become(state)
    local panel, is_open, is_new = self.panel, state == 'open', state == 'new'
    local needs_password = is_new or state == 'choosing'
    self.state = state
    self.tabs:Show(needs_password and 'Password' or 'Gold')
    self:OnTab()
    panel:SetActive('Tabs', is_open)
    panel:SetActive('Gold', is_open)
    panel:SetActive('Vault/Gold', is_open)
    panel:SetActive('Locked', state == 'locked')
    panel:Find('Password').OffsetMax = panel:Find(is_open and 'Gold' or 'Locked').OffsetMax
    panel:SetActive('Password/Old', not is_new)
    panel:SetActive('Password/Code', not is_new)
    panel:Write('Password/About', (is_new and 'Your safe needs a password first' or 'Choose a new password')
        .. (': at least %d characters. Keep it well, for nobody can tell it to you.'):format(Config.Constant('ShortestPassword')))
    if is_open then Pointer:Select(nil) else self:Field(needs_password and 'Password/New' or 'Locked/Password'):Select() end
end

function SafeView:OnTab()
    self:Forget()
    for _, page in ipairs { 'Locked', 'Transfer', 'Password' } do self.panel:Write(page .. '/Problem', '') end
    self:SelectFirst()
    if self.tabs.name ~= 'Records' then return end
    self.ledger:Open(function(start, count) Player.Avatar():OnWarehouseTransferRecord(start, count) end, 'Gold that you send or get will be noted here.')
end

function SafeView:Fetch()
    if self.state == 'open' and self.tabs.name == 'Records' then self.ledger:Fetch() end
end

function SafeView:SelectFirst()
    if self.tabs.name == 'Transfer' then self:Field('Transfer/Name'):Select() end
    if self.tabs.name == 'Password' then self:Field(self.state == 'new' and 'Password/New' or 'Password/Old'):Select() end
end

-- What is typed unseen cannot be corrected, only typed anew.
function SafeView:Mistyped()
    self.panel:Write('Password/Problem', 'The new password is not the same both times.')
    self:Field('Password/New').Content, self:Field('Password/Again').Content = '', ''
    self:Field('Password/New'):Select()
end

-- Says why, on the page if one is named, when a reply is a refusal.
function SafeView:Refused(ret, page)
    if ret <= 0 then return false end
    if ret == LOCKED then
        self:Become('locked')
        page = 'Locked'
    end
    if page then self.panel:Write(page .. '/Problem', Words.Refusal(ret)) else Popup.Refused(ret) end
    self:SelectFirst()
    self:ShowButtons()
    return true
end

function SafeView:Unlock()
    local password = self:Field('Locked/Password').Content
    self:Forget()
    if password ~= '' then Player.Avatar():OnWarehouseAuth(password) end
    self:Field('Locked/Password'):Select()
end

function SafeView:OnUnlocked(ret)
    if ret == NO_PASSWORD then return self:Become('new') end
    if self:Refused(ret, 'Locked') then return end
    self:Become('open')
    self:ShowGold(0)
    self.moved:SetRange(1, Player.Avatar().GambleGold, STEP, STEP)
    Player.Avatar():OnWarehouseFetchInfo()
end

function SafeView:SetPassword()
    local old, new, code = self:Field('Password/Old').Content, self:Field('Password/New').Content, self:Field('Password/Code').Content
    if new ~= self:Field('Password/Again').Content then return self:Mistyped() end
    self:Forget()
    self.first_password = self.state ~= 'open' and new or nil
    Player.Avatar():OnWarehouseModifyPassword(old, new, code)
end

function SafeView:OnPassword(ret)
    local first = self.first_password
    self.first_password = nil
    if self:Refused(ret, 'Password') then return end
    if first then
        self:Become('locked')
        Player.Avatar():OnWarehouseAuth(first)
    elseif self.state == 'open' then
        self.tabs:Choose('Gold')
    end
end

-- Other servers have other codes: whichever keeps the gold from being told means that the safe is locked.
function SafeView:OnInfo(ret, kept)
    if self.state == 'open' then
        if ret <= 0 then return self:ShowGold(kept) end
        self:Become('locked')
        self:Refused(ret, 'Locked')
    elseif self.state == 'locked' then
        self.panel:SetActive('Locked/Choose', ret > 0 and ret ~= LOCKED)
        if ret == NO_PASSWORD then self:Become('new') end
    end
end

function SafeView:ShowGold(kept)
    local was_empty = self.kept == 0
    self.kept = kept
    self.panel:Write('Vault/Gold/Amount', Words.Gold(kept))
    if was_empty then self.sent:SetRange(1, kept, STEP, STEP) else self.sent:SetMost(kept) end
    self.moved:SetMost(math.max(kept, Player.Avatar().GambleGold))
end

-- A button moves what has been chosen, or all there is on its side.
function SafeView:ShowButtons()
    local function button(path, label, operation, there)
        local amount = math.min(self.moved.value, there)
        self.panel:Button(path, amount > 0 and label .. ' ' .. Words.ShortGold(amount) or label,
            amount > 0 and function() Player.Avatar():OnWarehouseOperation(operation, amount) end)
    end
    button('Gold/Buttons/In', 'PUT IN', CS.BankOp.Deposit, Player.Avatar().GambleGold)
    button('Gold/Buttons/Out', 'TAKE OUT', CS.BankOp.Withdraw, self.kept)
    self.panel:Button('Transfer/Confirm', 'SEND', self.kept > 0 and function() self:FindReceiver() end)
end

function SafeView:OnMoved(ret, _, kept)
    if ret <= 0 then return self:ShowGold(kept) end
    if ret == LOCKED then self:Become('locked') end
end

function SafeView:FindReceiver()
    local key = self:Field('Transfer/Name').Content
    self.panel:Write('Transfer/Problem', key == '' and 'Who is to have it?' or '')
    if key ~= '' then Player.Avatar():OnQueryRole(key, CS.ZqQueryPlayerSource.FirendQuery.Value) end
end

function SafeView:OnFound(source, found)
    -- The others ask for pictures.
    if source ~= CS.ZqQueryPlayerSource.FirendQuery.Value then return end
    if #found == 0 then return self.panel:Write('Transfer/Problem', 'Nobody has this name or number. Write the name in full.') end
    local receiver, amount = found[0], self.sent.value
    Popup.Sure('Send gold', ('Send %s to %s, player %d?'):format(gold(amount), Words.Plain(receiver.Nick), receiver.UserId), 'SEND', function()
        Player.Avatar():OnWarehouseTransfer(receiver.RoleGuid, amount)
    end)
end

function SafeView:OnRecords(ret, start, records)
    if not self:Refused(ret) then self.ledger:Show(start, Lists.Map(records, transfer_entry)) end
end

return SafeView
