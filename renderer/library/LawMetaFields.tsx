// What is known of a law besides its text: fields that the law's own dialog and the import share.

import type { LawInput } from '../../shared/library/laws'
import { DateField, TextField } from '../ui/fields'
import { LawStatusSelect } from './LawStatusSelect'
import styles from './LawMetaFields.module.css'

type TextName = 'title' | 'officialId' | 'category' | 'issuingAuthority'
/** All fields are filled, with empty texts for what isn't known. */
export type LawMeta = Required<LawInput>

type LawMetaFieldsProps = {
  meta: LawMeta
  onChange: (meta: LawMeta) => void
  placeholders: Record<TextName, string>
}

export function LawMetaFields({ meta, onChange, placeholders }: LawMetaFieldsProps) {
  const bind = (name: TextName | 'promulgationDate' | 'effectiveDate') => ({
    value: meta[name],
    onChange: (value: string) => onChange({ ...meta, [name]: value }),
  })
  return (
    <div className={styles.fields}>
      <TextField label="法规名称" placeholder={placeholders.title} className={styles.title} {...bind('title')} />
      <TextField label="发文字号" placeholder={placeholders.officialId} {...bind('officialId')} />
      <TextField label="效力级别" placeholder={placeholders.category} {...bind('category')} />
      <TextField label="制定机关" placeholder={placeholders.issuingAuthority} {...bind('issuingAuthority')} />
      <DateField label="公布日期" {...bind('promulgationDate')} />
      <DateField label="施行日期" {...bind('effectiveDate')} />
      <LawStatusSelect value={meta.status} onChange={(status) => onChange({ ...meta, status })} />
    </div>
  )
}
