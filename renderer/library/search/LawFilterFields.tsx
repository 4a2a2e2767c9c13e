import { type FacetValue, type LawFilter, MAX_AUTHORITIES } from '../../../shared/library/search'
import { useAnswer } from '../../base/useAnswer'
import { Choice, FieldRow, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Field } from '../../ui/fields'
import { lawStatusLabel } from '../lawStatus'
import styles from './search.module.css'

type LawFilterFieldsProps = { filter: LawFilter; onChange: (filter: LawFilter) => void }

export function LawFilterFields({ filter, onChange }: LawFilterFieldsProps) {
  const { value: facets } = useAnswer('searchFacets')
  function set(name: keyof LawFilter, value: string) {
    const { [name]: _old, ...others } = filter
    onChange(value ? { ...others, [name]: value } : others)
  }
  return (
    <Choice title="法规筛选">
      <div className={styles.filters}>
        <Field label="效力状态">
          <FacetSelect
            facets={facets?.statuses}
            value={filter.status}
            nameOf={lawStatusLabel}
            onChange={(value) => set('status', value)}
          />
        </Field>
        <Field label="制定机关">
          <FacetSelect
            facets={facets?.authorities}
            value={filter.authority}
            onChange={(value) => set('authority', value)}
          />
        </Field>
        <fieldset className={styles.dates}>
          <legend>施行时间</legend>
          <FieldRow>
            <input
              type="date"
              aria-label="施行时间不早于"
              value={filter.effectiveFrom ?? ''}
              onChange={(event) => set('effectiveFrom', event.target.value)}
            />
            <span>至</span>
            <input
              type="date"
              aria-label="施行时间不晚于"
              value={filter.effectiveTo ?? ''}
              onChange={(event) => set('effectiveTo', event.target.value)}
            />
          </FieldRow>
        </fieldset>
      </div>
      <Hint>只作用于法条与法律结果，笔记与案例不受影响。</Hint>
      {Object.keys(filter).length > 0 && (
        <Button isSmall className={styles.clear} onClick={() => onChange({})}>
          清除
        </Button>
      )}
    </Choice>
  )
}

type FacetSelectProps = {
  facets?: readonly FacetValue[]
  value?: string
  /** For values that aren't words for the user. */
  nameOf?: (value: string) => string
  onChange: (value: string) => void
}

function FacetSelect({ facets = [], value = '', nameOf = (facet) => facet, onChange }: FacetSelectProps) {
  return (
    <select value={value} onChange={(event) => onChange(event.target.value)}>
      <option value="">不限</option>
      {facets.map((facet) => (
        <option key={facet.value} value={facet.value}>
          {nameOf(facet.value)}（{facet.count}）
        </option>
      ))}
      {facets.length === MAX_AUTHORITIES && <option disabled>只列最常见的 {MAX_AUTHORITIES} 个</option>}
    </select>
  )
}
