import type { CalculatorInput, CalculatorSkill, SkillListEntry } from '../../../shared/skills/skills'
import { Columns, Hint, toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Field, TextField } from '../../ui/fields'
import { Spinner } from '../../ui/LoadingScreen'
import { Panel, PanelHeading } from '../../ui/Panel'
import { useAction } from '../../ui/useAction'
import { saveSkillResultAsNote } from './saveSkillResultAsNote'
import { useCalculator } from './useCalculator'
import styles from './SkillCalculator.module.css'

/** To fill in on the spot. The result explains itself and can be kept as a note. */
export function SkillCalculator({ entry, skill }: { entry: SkillListEntry; skill: CalculatorSkill }) {
  const { inputs, change, result, isRunning, isChanged } = useCalculator(entry, skill)
  const [save] = useAction(saveSkillResultAsNote, '笔记没有保存，请再试一次')
  return (
    <Panel>
      <PanelHeading title="就地试算">
        {result?.ok && (
          <Button isSmall onClick={() => save(skill, inputs, result.outputs)}>
            存成笔记
          </Button>
        )}
      </PanelHeading>
      <Columns className={styles.inputs}>
        {skill.body.inputs.map((input) => (
          <InputField
            key={input.name}
            input={input}
            value={inputs.get(input.name) ?? String(input.default ?? '')}
            onChange={(text) => change(input.name, text)}
          />
        ))}
      </Columns>
      <div className={styles.result} aria-live="polite">
        {!result && isRunning && (
          <Hint className={styles.running}>
            <Spinner /> 正在按法条算
          </Hint>
        )}
        {!result && !isRunning && (
          <Hint>{isChanged ? '还差带 * 的项没填，填上就会算。' : '填好上面的项，结果会自己出来。'}</Hint>
        )}
        {result && !result.ok && <p className={toneClass('danger')}>{result.message}</p>}
        {result?.ok &&
          result.outputs.map(({ name, label, value, unit = '', explain }) => (
            <div key={name} className={styles.output}>
              <span>{label}：</span>
              <strong>
                {value}
                {unit}
              </strong>
              <p>{explain}</p>
            </div>
          ))}
        {result?.ok && result.steps.length > 0 && (
          <ol className={styles.steps}>
            {result.steps.map((step) => (
              <li key={step}>{step}</li>
            ))}
          </ol>
        )}
      </div>
    </Panel>
  )
}

type InputFieldProps = { input: CalculatorInput; value: string; onChange: (text: string) => void }

function InputField({ input, value, onChange }: InputFieldProps) {
  const { label, unit, required, type, options = [], hint } = input
  const caption = `${label}${unit ? `（${unit}）` : ''}${required ? ' *' : ''}`
  return (
    <div className={styles.input}>
      {type === 'enum' ? (
        <Field label={caption}>
          <select value={value} onChange={(event) => onChange(event.target.value)}>
            <option value="">请选择</option>
            {options.map((option) => (
              <option key={option.value} value={option.value}>
                {option.label}
              </option>
            ))}
          </select>
        </Field>
      ) : (
        <TextField label={caption} placeholder={hint} value={value} onChange={onChange} />
      )}
      {hint && <Hint>{hint}</Hint>}
    </div>
  )
}
