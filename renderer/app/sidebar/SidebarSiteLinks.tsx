// The official sites that lawyers keep at hand. They open in the system's browser.

import { ChevronDown, ChevronRight, Globe } from 'lucide-react'
import { useState } from 'react'
import { keepChoice } from '../../ui/keepChoice'
import styles from './AppSidebar.module.css'

const SIDEBAR_LINKS_KEY = 'kestrane-sidebar-links'

const OFFICIAL_SITES = [
  { name: '国家法律法规数据库', note: '法律法规官方原文', url: 'https://flk.npc.gov.cn/' },
  { name: '中国裁判文书网', note: '裁判文书检索', url: 'https://wenshu.court.gov.cn/' },
  { name: '中国执行信息公开网', note: '被执行人与失信查询', url: 'https://zxgk.court.gov.cn/' },
  { name: '国家企业信用信息公示系统', note: '工商主体资格核查', url: 'https://www.gsxt.gov.cn/' },
  { name: '中国审判流程信息公开网', note: '案件流程查询', url: 'https://splcgk.court.gov.cn/' },
  { name: '12309 中国检察网', note: '检察机关公开信息', url: 'https://www.12309.gov.cn/' },
]

export function SidebarSiteLinks() {
  const [isOpen, setOpen] = useState(() => localStorage.getItem(SIDEBAR_LINKS_KEY) === 'open')
  function toggle() {
    keepChoice(SIDEBAR_LINKS_KEY, isOpen ? 'closed' : 'open')
    setOpen(!isOpen)
  }
  return (
    <div className={styles.sites}>
      <button type="button" className={styles.row} aria-expanded={isOpen} onClick={toggle}>
        {isOpen ? <ChevronDown /> : <ChevronRight />}
        常用网站
      </button>
      {isOpen &&
        OFFICIAL_SITES.map(({ name, note, url }) => (
          <a
            key={name}
            href={url}
            target="_blank"
            rel="noreferrer"
            title={`${name} · ${note}（在浏览器中打开）`}
            className={styles.row}
            // The list unfolds under the pointer: the second click of a double click was meant for the button.
            onClick={(event) => event.detail > 1 && event.preventDefault()}
          >
            <Globe />
            {name}
          </a>
        ))}
    </div>
  )
}
