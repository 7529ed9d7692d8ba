import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { comingSoonIn } from '@/lib/ai-create/coming-soon';
import { makeFromMyFile } from '@/lib/ai-create/from-file';
import { uploadTabOf } from '@/lib/ai-create/upload-tabs';
import { studyApi } from '@/lib/api/study';
import { useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { TABS } from './tabs';

const [FIRST] = TABS;

/** The open tab: the one that the learner chose, or that a link asked for, whichever came last. */
export function useCreateTab(onDocument: () => void) {
  const navigation = useNavigation<{ setParams: (params: Record<string, undefined>) => void }>();
  const asked = useTextParam('activeTab');
  const { data: config } = useLoad(studyApi.getAiCreateQuickConfig, undefined, { once: true });
  const [key, open] = useState(asked);
  const [known, know] = useState<typeof config>();
  const isComing = ({ key, Card }: (typeof TABS)[number]) => !Card || comingSoonIn(config).has(key);

  const tab = TABS.find((one) => one.key === key) ?? FIRST;
  if (config !== known) {
    know(config);
    if (isComing(tab)) open((TABS.find((one) => !one.isHidden && !isComing(one)) ?? tab).key);
  }

  // Whoever leads here says it by parameters, which then go: the next ones count again.
  const picked = useIdParam('selectedContentId');
  const title = useTextParam('selectedContentTitle');
  const token = useTextParam('selectionToken');
  const follow = useEffectEvent(() => {
    const isPicked = picked && token;
    open(isPicked ? uploadTabOf(asked) : asked || key);
    navigation.setParams({
      activeTab: undefined,
      selectedContentId: undefined,
      selectedContentTitle: undefined,
      selectionToken: undefined,
    });
    if (!isPicked) return;
    onDocument();
    makeFromMyFile(uploadTabOf(asked), picked, title);
  });
  useEffect(() => {
    if (asked || token) follow();
  }, [asked, token]);

  return {
    tab,
    tabs: TABS.filter(({ isHidden }) => !isHidden).map((one) => ({
      value: one.key,
      label: one.label,
      isDimmed: isComing(one),
    })),
    choose(value: string) {
      const chosen = TABS.find((one) => one.key === value) ?? FIRST;
      if (isComing(chosen))
        alert('开发中', comingSoonIn(config).get(value) || `${chosen.label}功能即将上线，敬请期待`);
      else open(value);
    },
  };
}
