import { Actions } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'
import { confirmDialog } from '../../../ui/ConfirmDialog'
import { SettingsCard } from '../SettingsCard'
import type { Act } from './AccountSyncSettings'

const LOGOUT_QUESTION = '退出登录？本机的笔记、案件夹与法律库都留在这台电脑上，不会被删除。'
const DELETION_QUESTION =
  '注销账号？服务器上的账号与全部密文会在 30 天后彻底删除（期内再次登录即可撤销）。这台电脑上的笔记、案件夹与法律库不受影响，一个字都不会少。撤销以后要用恢复码才能接着同步。'

/** The ways out of the account. */
export function AccountCard({ act }: { act: Act }) {
  async function logOut() {
    if (await confirmDialog(LOGOUT_QUESTION)) await act(() => kestrane.accountLogout(), '已退出登录')
  }
  async function deleteAccount() {
    if (!(await confirmDialog(DELETION_QUESTION))) return
    await act(() => kestrane.requestAccountDeletion(), '已申请注销，30 天内再次登录可撤销')
  }
  return (
    <SettingsCard title="账号">
      <p>已登录。</p>
      <Actions>
        <Button onClick={() => logOut()}>退出登录</Button>
        <Button variant="danger" onClick={() => deleteAccount()}>
          注销账号
        </Button>
      </Actions>
    </SettingsCard>
  )
}
