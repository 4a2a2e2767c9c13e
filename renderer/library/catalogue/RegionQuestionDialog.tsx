import { PROVINCES } from '../../../shared/corpus/provinces'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { Modal } from '../../ui/Modal'
import type { Catalogue } from './useCatalogue'

/** Where the lawyer has cases. Closing it without an answer passes it over. */
export function RegionQuestionDialog({ question }: { question: Catalogue['places']['question'] }) {
  const { asked, answerRegionQuestion, select } = question
  if (!asked) return null
  const { selection } = asked
  const pass = () => answerRegionQuestion(null)
  return (
    <Modal
      title="常办哪几个省市的案子？"
      width={520}
      onClose={pass}
      footer={
        <>
          <p>Kestrane不会根据网络位置推测你在哪。</p>
          <Button variant="quiet" onClick={pass}>
            跳过
          </Button>
          <Button variant="primary" onClick={() => answerRegionQuestion(selection)}>
            保存
          </Button>
        </>
      }
    >
      <p>选了之后，这些地方的法规会排在前面，整批上架也更顺手。 答案只存在你的电脑上，随时可以改。</p>
      <Chips label="省市">
        {PROVINCES.map((region) => (
          <Chip
            key={region}
            label={region}
            isPressed={selection.includes(region)}
            onToggle={() =>
              select(
                selection.includes(region) ? selection.filter((chosen) => chosen !== region) : [...selection, region],
              )
            }
          />
        ))}
      </Chips>
    </Modal>
  )
}
