import { StyleSheet } from 'react-native';
import { StudyDetailScaffold } from '@/components/study/StudyDetailScaffold';
import { Loaded, Spinner } from '@/components/ui';
import { backTo, lessonAt } from '@/lib/navigation';
import { STUDY_META } from '@/lib/study/kinds';
import { type ClozeSource, useClozeStudy } from '@/lib/study/use-cloze-study';
import { ClozeButton } from './ClozeButton';
import { ClozeSentence } from './ClozeSentence';
import { ClozeSummary } from './ClozeSummary';
import { Message } from './Message';

type Props = { source: ClozeSource; title: string };

/** A gap text, sentence by sentence. */
export function ClozePage({ source, title }: Props) {
  const study = useClozeStudy(source);
  const { load, round } = study;
  const waiting = <Spinner size="large" color={STUDY_META.cloze.color} style={styles.waiting} />;
  return (
    <StudyDetailScaffold
      {...STUDY_META.cloze}
      title={study.title || title}
      onBack={backTo(lessonAt(source.nodeId))}
      foot={round ? <ClozeButton study={study} round={round} /> : null}
      shown={round?.isFinished ? 'summary' : round?.place}
    >
      {round?.isFinished ? (
        <ClozeSummary round={round} />
      ) : round ? (
        <ClozeSentence round={round} onType={study.type} onAccept={study.accept} />
      ) : (
        <Loaded load={load} failed={(message) => <Message text={message} />} waiting={waiting}>
          {({ items }) => (items.length ? waiting : <Message text="暂无填空题目" />)}
        </Loaded>
      )}
    </StudyDetailScaffold>
  );
}

const styles = StyleSheet.create({ waiting: { minHeight: 320 } });
