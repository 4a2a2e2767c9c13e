// Typed text is the lawyer's work: no answer, document or way back may take any of it.

import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { MemoryRouter, Route, Routes } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type {
  ExtractedFormSession,
  FormChanges,
  FormSession,
  FormSlot,
  FormValues,
  KeptForm,
} from '../../shared/forms/formTypes'
import { EMPTY_LAWYER_PROFILE } from '../../shared/forms/lawyerProfile'
import { applyLawyerProfile } from '../../shared/forms/lawyerSlots'
import { stubBridge } from '../app/testBridge'
import { ToastViewport } from '../ui/ToastViewport'
import { FormFillPage } from './FormFillPage'

const slot = (key: string, label: string, fields: Partial<FormSlot> = {}): FormSlot => ({
  key,
  label,
  type: 'text',
  required: false,
  blockIndex: 0,
  ...fields,
})
const slots = [
  slot('party', '原告·姓名', { required: true }),
  slot('sum', '原告·金额', { type: 'amount' }),
  slot('agent', '委托诉讼代理人·姓名'),
  slot('number', '被告·身份证号', { type: 'idCard' }),
  slot('phone', '被告·联系电话', { type: 'phone' }),
]
const schema = {
  schemaVersion: 1 as const,
  id: '起诉状',
  name: '民事起诉状',
  category: '',
  sourceUrl: '',
  sourceFile: '',
  sourceHash: '',
  slots,
  blocks: [],
}

/** As the main process answers, for a lawyer called 王律. */
function answer(given: FormValues, fields: Partial<FormSession> = {}): FormSession {
  const { values, labels } = applyLawyerProfile(slots, given, { ...EMPTY_LAWYER_PROFILE, name: '王律' })
  const issues = values.party
    ? []
    : [{ slotKey: 'party', label: '原告·姓名', message: '缺', severity: 'error' as const }]
  return { schema, values, issues, filled: 0, total: 3, preview: '', carried: [], fixed: labels, offers: {}, ...fields }
}

/** Keeps the forms as the main process does. */
let kept: KeptForm = { values: {}, owners: {} }
beforeEach(() => {
  kept = { values: {}, owners: {} }
})

const open = {
  openFormSession: async () => ({ ...answer(kept.values), kept }),
  keepForm: async (_formId: string, { isCleared, fields }: FormChanges) => {
    const known = isCleared ? { values: {}, owners: {} } : kept
    const changed = Object.entries(fields)
    kept = {
      values: {
        ...known.values,
        ...Object.fromEntries(changed.flatMap(([key, field]) => (field ? [[key, field.value]] : []))),
      },
      owners: known.owners,
    }
    return false
  },
  updateFormValues: async (_formId: string, values: FormValues) => answer(values),
}

async function show(folderId = 'f') {
  const view = render(
    <MemoryRouter initialEntries={[`/forms/起诉状?folder=${folderId}`]}>
      <Routes>
        <Route path="/forms/:formId" element={<FormFillPage />} />
        <Route path="/folder/:folderId" element="案件夹" />
      </Routes>
      <ToastViewport />
    </MemoryRouter>,
  )
  await screen.findByRole('heading', { name: '民事起诉状' })
  return view
}

const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label)
const type = (label: string, value: string) => fireEvent.change(field(label), { target: { value } })

test('late answers take no letter back, and an emptied field of the lawyer is filled once it is left', async () => {
  const answers: (() => void)[] = []
  stubBridge({
    ...open,
    updateFormValues: (_formId, values) => new Promise((resolve) => answers.push(() => resolve(answer(values)))),
  })
  // The newest comes first.
  const sendAnswers = () =>
    act(async () => {
      for (const send of answers.splice(0).reverse()) send()
    })
  await show()
  type('原告·姓名', '张')
  type('原告·姓名', '张三')
  await sendAnswers()
  expect(field('原告·姓名').value).toBe('张三')

  field('委托诉讼代理人·姓名').focus()
  type('委托诉讼代理人·姓名', '')
  await sendAnswers()
  expect(field('委托诉讼代理人·姓名').value).toBe('')
  field('原告·姓名').focus()
  await sendAnswers()
  expect(field('委托诉讼代理人·姓名').value).toBe('王律')
  expect(field('原告·姓名').value).toBe('张三')
})

test('a document fills what was not typed, and each value leads to its paragraph', async () => {
  const session = answer({ party: '李四', sum: '2000元' })
  const found: ExtractedFormSession = {
    ...session,
    filled: 3,
    opposing: { phone: '13700137000' },
    found: { sum: { offset: 7, owner: '' } },
    sourceText: '原告李四\n借款2000元',
    sourceFilePath: '/a',
  }
  stubBridge({ ...open, extractFormFromDocument: async () => found })
  Element.prototype.scrollIntoView = vi.fn()
  await show()
  type('原告·姓名', '张三')
  fireEvent.click(screen.getByRole('button', { name: '从已有文书填' }))
  await screen.findByText('从原文书认出 1 项要素，还缺的必填项会标黄')
  expect([field('原告·姓名').value, field('原告·金额').value]).toEqual(['张三', '2000元'])
  fireEvent.click(screen.getAllByRole('button', { name: '看原文' })[1] as HTMLElement)
  expect(document.querySelector('[aria-current]')?.textContent).toBe('借款2000元')
  type('原告·金额', '2,000')
  fireEvent.click(screen.getAllByRole('button', { name: '看原文' })[1] as HTMLElement)
  expect(screen.queryByText('原文书里没有这一项')).toBeNull()

  // What the other side tells of the client waits for his lawyer.
  expect(field('被告·联系电话').value).toBe('')
  fireEvent.click(screen.getByRole('button', { name: '13700137000' }))
  await waitFor(() => expect(field('被告·联系电话').value).toBe('13700137000'))
})

test('a guardian of whom a document tells stands beside the name that was typed', async () => {
  const found = { found: { party: { offset: 0, owner: '陆晓晨' } }, opposing: {}, sourceText: '', sourceFilePath: '/a' }
  const party = '陆晓晨（法定代理人：陆建平，系其父）'
  stubBridge({ ...open, extractFormFromDocument: async () => ({ ...answer({ party }), ...found }) })
  await show('guardian')
  type('原告·姓名', '陆晓晨')
  fireEvent.click(screen.getByRole('button', { name: '从已有文书填' }))
  await waitFor(() => expect(field('原告·姓名').value).toBe(party))
})

test('what a document gave stays beside the next one, but no party gets the numbers of two people', async () => {
  const documents: [values: FormValues, owner: string][] = [
    [{ number: '11010519491231002X', sum: '5元' }, '李四'],
    [{}, ''],
    [{ phone: '13800138000' }, '李四'],
    [{ phone: '13900139000' }, '王五'],
  ]
  const read = async (_formId: string, own: FormValues): Promise<ExtractedFormSession> => {
    const [values, name] = documents.shift() ?? [{}, '']
    const found = Object.fromEntries(
      Object.keys(values).map((key) => [key, { offset: 0, owner: key === 'sum' ? '' : name }]),
    )
    return { ...answer({ ...own, ...values }), found, opposing: {}, sourceText: `${name}的文书`, sourceFilePath: '/a' }
  }
  stubBridge({ ...open, extractFormFromDocument: read })
  await show('documents')
  const readNext = async (message: string) => {
    fireEvent.click(screen.getByRole('button', { name: '从已有文书填' }))
    await screen.findByText(message)
    return ['被告·身份证号', '被告·联系电话', '原告·金额'].map((label) => field(label).value)
  }
  expect(await readNext('从原文书认出 2 项要素，还缺的必填项会标黄')).toEqual(['11010519491231002X', '', '5元'])
  expect(await readNext('这份文件里没认出可用的要素，可以手工填')).toEqual(['11010519491231002X', '', '5元'])
  screen.getByText('李四的文书')
  const both = await readNext('从原文书认出 1 项要素，还缺的必填项会标黄')
  expect(both).toEqual(['11010519491231002X', '13800138000', '5元'])
  fireEvent.click(screen.getByRole('button', { name: '从已有文书填' }))
  await screen.findByText('王五的文书')
  await waitFor(() => expect(field('被告·联系电话').value).toBe('13900139000'))
  expect([field('被告·身份证号').value, field('原告·金额').value]).toEqual(['', '5元'])
})

test('a document of another case leaves nothing of the one before but what was typed, and names that', async () => {
  const party = { of: 'party', fact: 'name', role: '原告' } as const
  const asks: Record<string, FormSlot['asks']> = { party, agent: { of: 'others', roles: ['被告'] } }
  const asking = { ...schema, slots: slots.map((one) => ({ ...one, asks: asks[one.key] })) }
  const documents: FormValues[] = [
    { party: '张三', agent: '李四，男；王五', sum: '5元' },
    { agent: '李四，住所地杭州市；赵六', phone: '13800138000' },
    { party: '周八', agent: '陈七', phone: '13900139000' },
  ]
  stubBridge({
    ...open,
    openFormSession: async () => ({ ...answer({}, { schema: asking }), kept }),
    updateFormValues: async (_formId, values) => answer(values, { schema: asking }),
    extractFormFromDocument: async (_formId, own) => {
      const values = documents.shift() ?? {}
      const found = Object.fromEntries(Object.keys(values).map((key) => [key, { offset: 0, owner: '' }]))
      const session = answer({ ...own, ...values }, { schema: asking })
      return { ...session, found, opposing: {}, sourceText: '文书', sourceFilePath: '/a' }
    },
  })
  await show('two cases')
  const readNext = async (phone: string) => {
    fireEvent.click(screen.getByRole('button', { name: '从已有文书填' }))
    await waitFor(() => expect(field('被告·联系电话').value).toBe(phone))
    await screen.findByRole('button', { name: '从已有文书填' })
    return ['原告·姓名', '委托诉讼代理人·姓名', '原告·金额'].map((label) => field(label).value)
  }
  await readNext('')
  await waitFor(() => expect(field('原告·金额').value).toBe('5元'))
  expect(await readNext('13800138000')).toEqual(['张三', '李四，男，住所地杭州市；赵六；王五', '5元'])
  expect(screen.queryByText(/换了当事人/)).toBeNull()
  type('被告·身份证号', 'E12345678')
  expect(await readNext('13900139000')).toEqual(['周八', '陈七', ''])
  await screen.findByText(/换了当事人，手填的 1 项没有动：被告·身份证号。/)
})

test('a form whose case is deleted goes on without it, and says so once', async () => {
  const updateFormValues = vi.fn(async (_formId: string, values: FormValues, folderId?: string) =>
    answer(values, folderId ? { isCaseGone: true } : {}),
  )
  const keepForm = vi.fn(async () => false)
  const exportFormDocx = vi.fn(async () => ({ status: 'success' as const, path: '/b.docx' }))
  stubBridge({ ...open, updateFormValues, keepForm, exportFormDocx })
  await show('gone')
  type('原告·姓名', '张三')
  await screen.findByText(/这份文书的案件夹已经删除/)
  type('原告·姓名', '张三丰')
  await waitFor(() => expect(updateFormValues).toHaveBeenLastCalledWith('起诉状', expect.anything(), undefined))
  expect(screen.getAllByText(/这份文书的案件夹已经删除/)).toHaveLength(1)
  expect(keepForm).not.toHaveBeenCalledWith('起诉状', expect.anything(), undefined)
  fireEvent.click(screen.getByRole('button', { name: '导出 Word' }))
  await screen.findByText('已导出：/b.docx')
})

test('a scan that this machine can’t read goes to the model service only when the user asks', async () => {
  const unread = {
    message: '这个系统上还没有本机文字识别。',
    sourceFilePath: '/扫描.pdf',
    cloudSuggestion: '可以改用云端识别。',
  }
  const extractFormFromDocument = vi.fn(async (_formId, _values, _folderId, _filePath, engine) =>
    engine === 'cloud'
      ? { ...answer({}), found: {}, opposing: {}, sourceText: '空', sourceFilePath: '/扫描.pdf' }
      : unread,
  )
  stubBridge({ ...open, extractFormFromDocument })
  await show()
  fireEvent.click(screen.getByRole('button', { name: '从已有文书填' }))
  await screen.findByText('这个系统上还没有本机文字识别。')
  fireEvent.click(screen.getByRole('button', { name: '云端识别' }))
  await screen.findByText('云端识别完成，这份文件里没认出可用的要素，可以手工填')
  expect(extractFormFromDocument.mock.calls).toEqual([
    ['起诉状', {}, 'f', undefined, 'local'],
    ['起诉状', {}, 'f', '/扫描.pdf', 'cloud'],
  ])
})

test('a form outlives its page and its export, until it is cleared', async () => {
  const exportFormDocx = vi.fn(async () => ({
    status: 'success' as const,
    path: '/a.docx',
    remembered: ['姓名', '律所'],
  }))
  stubBridge({ ...open, exportFormDocx })
  const first = await show()
  const save = () => screen.getByRole<HTMLButtonElement>('button', { name: '导出 Word' })
  expect([save().ariaDisabled, save().title]).toEqual(['true', '还有 1 项没过，先补齐'])
  type('原告·姓名', '张三')
  // A Chinese keyboard in full-width mode.
  type('原告·金额', '１，０００．５')
  expect(field('原告·金额').value).toBe('１，０００．５')
  fireEvent.blur(field('原告·金额'))
  await waitFor(() => expect(kept.values).toMatchObject({ party: '张三', sum: '1,000.5' }))
  first.unmount()

  const second = await show()
  expect([field('原告·姓名').value, field('原告·金额').value]).toEqual(['张三', '1,000.5'])
  await waitFor(() => expect(save().ariaDisabled).toBe(null))
  fireEvent.click(save())
  await screen.findByText('姓名、律所已记进设置，以后同类文书自动填（设置 → 通用可改）')
  expect(exportFormDocx).toHaveBeenCalledWith('起诉状', { party: '张三', sum: '1,000.5', agent: '王律' }, 'f')
  expect(field('原告·姓名').value).toBe('张三')
  second.unmount()

  await show()
  expect(field('原告·姓名').value).toBe('张三')
  vi.spyOn(window, 'confirm').mockReturnValue(true)
  fireEvent.click(screen.getByRole('button', { name: '清空' }))
  await waitFor(() => expect([field('原告·姓名').value, field('委托诉讼代理人·姓名').value]).toEqual(['', '王律']))
  await waitFor(() => expect(kept.values).toEqual({}))
})

test('a form that isn’t there leads back to its case', async () => {
  stubBridge({ openFormSession: () => Promise.reject(new Error('Error: 找不到这一类文书的模板。')) })
  render(
    <MemoryRouter initialEntries={['/forms/x?folder=f']}>
      <Routes>
        <Route path="/forms/:formId" element={<FormFillPage />} />
        <Route path="/folder/:folderId" element="案件夹" />
      </Routes>
      <ToastViewport />
    </MemoryRouter>,
  )
  await screen.findByText('案件夹')
  await screen.findByText('找不到这一类文书的模板。')
})

test.each(['chosen', 'typed'])(
  'a party that is %s after a document was read takes from it what it tells of him',
  async (way) => {
    const asks = { of: 'party', fact: 'name', role: ['原告'] } as never
    const asking = { ...schema, slots: slots.map((one) => (one.key === 'party' ? { ...one, asks } : one)) }
    const choose = (values: FormValues) =>
      answer(values, { schema: asking, offers: values.party ? {} : { party: ['张三', '李四'] } })
    const fillFormFromText = vi.fn(async (_formId: string, values: FormValues) => ({
      ...choose({ ...values, phone: '13900139000' }),
      found: { phone: { offset: 0, owner: '李四' } },
      opposing: {},
    }))
    stubBridge({
      ...open,
      openFormSession: async () => ({ ...choose({}), kept }),
      updateFormValues: async (_formId, values) => choose(values),
      extractFormFromDocument: async () => ({
        ...choose({ sum: '2000' }),
        ...{
          found: { sum: { offset: 0, owner: '' } },
          opposing: {},
          sourceText: '李四，电话13900139000',
          sourceFilePath: '/判决书',
        },
      }),
      fillFormFromText,
    })
    await show(`${way} later`)
    fireEvent.click(screen.getAllByRole('button', { name: /从已有文书填|选/ })[0] as HTMLElement)
    await waitFor(() => expect(field('原告·金额').value).toBe('2000'))
    if (way === 'chosen') fireEvent.click(screen.getByRole('button', { name: '李四' }))
    else {
      field('原告·姓名').focus()
      type('原告·姓名', '李四')
      field('原告·姓名').blur()
    }
    await waitFor(() => expect(field('被告·联系电话').value).toBe('13900139000'))
    expect(field('原告·姓名').value).toBe('李四')
    expect(field('原告·金额').value).toBe('2000')
    expect(fillFormFromText).toHaveBeenCalledWith('起诉状', { party: '李四' }, '李四，电话13900139000', `${way} later`)
  },
)
