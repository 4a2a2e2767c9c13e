// What each state of the connection to models means for the user's material.

import { Laptop, type LucideIcon, Shield, ShieldAlert, ShieldCheck } from 'lucide-react'
import type { PrivacyStatus } from '../../../shared/privacy/egress'
import { toneClass } from '../../ui/arrangement'
import styles from './PrivacyStatusPanel.module.css'

export type PrivacyModeInfo = { label: string; short: string; detail: string; Icon: LucideIcon; toneClass?: string }

export function privacyModeInfo({ mode, localOnly }: Pick<PrivacyStatus, 'mode' | 'localOnly'>): PrivacyModeInfo {
  switch (mode) {
    case 'local':
      return {
        label: '仅本机',
        short: '材料不出电脑',
        detail: localOnly
          ? '已开启「仅本地模型」：发往云端模型的请求一律拦下，只允许连你电脑上的模型。'
          : '当前用的是你电脑上的模型，材料不经过任何外部服务器。',
        Icon: Laptop,
        toneClass: toneClass('success'),
      }
    case 'masked':
      return {
        label: '云端 · 已脱敏',
        short: '发出前在本机替换标识符',
        detail:
          '身份证号、手机号、银行卡号、信用代码、邮箱、车牌先在本机换成【身份证1】这样的代号，当事人姓名与企业名按文书网风格化名；模型返回后在本机还原，对照表不落盘。',
        Icon: ShieldCheck,
        toneClass: styles.accent,
      }
    case 'plain':
      return {
        label: '云端 · 未脱敏',
        short: '材料将原样发出',
        detail: '「发送前脱敏」已关闭：姓名、证件号等会随材料原样发往模型服务商。',
        Icon: ShieldAlert,
        toneClass: toneClass('warning'),
      }
    default:
      return {
        label: '未配置模型',
        short: '还没有可发往的地方',
        detail: '还没有配置 AI 服务，现在没有可发往的地方。下方台账是此前发生过的请求。',
        Icon: Shield,
        toneClass: toneClass('quiet'),
      }
  }
}
