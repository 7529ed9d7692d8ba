/*
 * Loads a content's text, derives a mind map from it and shows that with a choice of modes, or
 * falls back to the plain text while there is no tree. The map object is the shared state: the
 * mode row, the view, the edit tools, the saving and the question on leaving all work on the same
 * one. The mode lives here, since it decides both what a tap does and whether the edit tools
 * appear.
 */
import { useEffect, useState } from 'react';
import { ContentText } from '@/components/document/ContentText';
import { IconButton, Screen, Settled } from '@/components/ui';
import { loadDrawings } from '@/lib/drawing/engine';
import { useContentText } from '@/lib/library/content-text';
import { useMindmap } from '@/lib/mindmap/use-mindmap';
import { useSaveMindmap } from '@/lib/mindmap/use-save-mindmap';
import { backTo, lessonAt } from '@/lib/navigation';
import { useLandscape } from '@/lib/platform/landscape';
import { usePalette } from '@/lib/theme/use-theme';
import { useLeaving } from '@/lib/use-unsaved';
import { EditTools } from './EditTools';
import { MindmapNativeView } from './MindmapNativeView';
import { type Mode, ModeRow } from './ModeRow';

type Props = { contentId: number; nodeId: number | null; title: string };

/**
 * The same module that the map's surface is loaded from, so the later import finds it already
 * fetched or on its way.
 */
const loadGestures = () => import('@/components/gestures');

/** A mind map with the ways to learn from it; a text without headings is shown as it is. */
export function MindmapPage({ contentId, nodeId, title }: Props) {
  const load = useContentText(contentId, nodeId);
  const map = useMindmap(load);
  const saving = useSaveMindmap(contentId, load, map);
  // Editing is offered unless can_edit is exactly false; a missing value counts as allowed.
  const [mode, setMode] = useState<Mode>('recite');
  const { canTurn, isWide, turn, isTurned } = useLandscape();
  const { accentText, cardBackground } = usePalette();
  const leave = useLeaving('离开思维导图？', map, lessonAt(nodeId));

  // On their way while the map itself is.
  useEffect(() => {
    // The results are not used here. The empty catch keeps a failed early load from surfacing as
    // an unhandled rejection.
    for (const part of [loadDrawings(), loadGestures()]) part.catch(() => {});
  }, []);

  const { tree } = map;
  // The loaded title wins. The one passed in fills the header until then, and also when the loaded
  // one is empty.
  const heading = load.data?.content.title || title;
  // Must come after all hooks, which React needs to run in the same order on every render.
  // ContentText gets the whole load, not just its text.
  if (!tree)
    return (
      <Screen title={heading} onBack={backTo(lessonAt(nodeId))}>
        <ContentText load={load} isMarkdown missing="当前脑图没有可显示内容" />
      </Screen>
    );
  return (
    // A second press on what has turned the page would hit what has come to lie there.
    <Settled shows={isWide}>
      <Screen
        wide
        color={cardBackground}
        title={heading}
        onBack={leave ?? backTo(lessonAt(nodeId))}
        right={
          canTurn ? (
            <IconButton
              icon={isWide ? 'phone-portrait-outline' : 'phone-landscape-outline'}
              label={isWide ? '恢复竖屏' : '横屏查看'}
              size={24}
              color={accentText}
              onPress={turn}
            />
          ) : undefined
        }
      >
        <ModeRow map={map} mode={mode} canEdit={load.data?.content.can_edit !== false} onChange={setMode} />
        <MindmapNativeView
          contentId={contentId}
          map={map}
          tree={tree}
          mode={mode}
          isTurned={isTurned}
          tools={mode === 'edit' ? <EditTools map={map} saving={saving} /> : null}
        />
      </Screen>
    </Settled>
  );
}
