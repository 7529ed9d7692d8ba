/*
 * Shares a folder as a poster from one header button. A public folder goes straight to the poster;
 * for another the learner is asked first, and may also stop an earlier sharing. The busy state
 * spans the question, the poster and the reload, with a spinner in the button's place.
 */
import { StyleSheet } from 'react-native';
import { IconButton, Spinner } from '@/components/ui';
import type { StudyFolder } from '@/lib/api/library';
import { alertError, choose } from '@/lib/platform/dialog';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { useBusy } from '@/lib/use-busy';

type Props = { folder: StudyFolder | undefined; onShared: () => Promise<unknown>; onEnd: () => void };

/** Hands a folder on as a poster, public or not, and ends that for one that isn't public. */
export function ShareFolder({ folder, onShared, onEnd }: Props) {
  const { busy, run } = useBusy(async () => {
    if (!folder) return;
    const answer = folder.is_public ? 'share' : await askAbout(folder);
    // Ending makes no poster and skips onShared.
    if (answer === 'end') return onEnd();
    if (!answer) return;
    await sharePoster(folder);
    // A failed poster is reported inside sharePoster and doesn't throw, so this runs after it as
    // well.
    await onShared();
  });
  // The first poster of all waits for its fonts.
  if (busy) return <Spinner style={styles.busy} />;
  return <IconButton icon="share-social-outline" label="分享" disabled={!folder} onPress={run} />;
}

/**
 * Resolves to 'share', 'end' or null. The choice to stop is offered only once the folder has been
 * handed on, and the message changes with it.
 */
const askAbout = ({ is_handed_on }: StudyFolder) =>
  choose({
    title: '分享文件夹',
    message: is_handed_on
      ? '拿到海报的人都能打开这个文件夹，也能看到之后放进来的内容。停止分享后，发出去的海报全部失效；别人已经领取的那份不受影响。'
      : '这个文件夹还没有公开。拿到海报的人都能打开它，并领取里面的全部内容，包括之后放进来的。想停止时，再点一次「分享」。',
    choices: [
      { label: '取消', value: null, cancel: true },
      ...(is_handed_on ? [{ label: '停止分享', value: 'end', destructive: true }] : []),
      { label: is_handed_on ? '再次分享' : '分享', value: 'share' },
    ],
  });

function sharePoster({ id, title, description, contents_count, children_count }: StudyFolder) {
  // Counts that are 0 or missing are left out: 12 contents and no subfolders give "12 项资料" with no
  // separator.
  const facts = [
    contents_count ? `${contents_count} 项资料` : '',
    children_count ? `${children_count} 子文件夹` : '',
  ];
  return shareWithMiniprogramQr({
    kind: 'folder',
    targetId: id,
    sourceTag: 'app-share-folder',
    title,
    description: description || undefined,
    meta: facts.filter(Boolean).join(' · '),
  }).catch((error) => alertError('分享失败', error));
}

const styles = StyleSheet.create({ busy: { width: 40, height: 40 } });
