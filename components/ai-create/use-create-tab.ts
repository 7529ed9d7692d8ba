import { router } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { comingSoonIn } from '@/lib/ai-create/coming-soon';
import { studyApi } from '@/lib/api/study';
import { useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { useTextParam } from '@/lib/route-params';
import { TABS } from './tabs';

const [FIRST] = TABS;

/** The open tab: the one that the learner chose, or that a link asked for, whichever came last. */
export function useCreateTab() {
  const asked = useTextParam('activeTab');
  const { data: config } = useLoad(studyApi.getAiCreateQuickConfig, undefined, { once: true });
  const [key, open] = useState(asked);
  const [known, know] = useState(config);
  const isComing = ({ key, Card }: (typeof TABS)[number]) => !Card || comingSoonIn(config).has(key);

  const tab = TABS.find((one) => one.key === key) ?? FIRST;
  if (config !== known) {
    know(config);
    if (isComing(tab)) open((TABS.find((one) => !isComing(one)) ?? tab).key);
  }
  const follow = useEffectEvent(() => {
    open(asked);
    router.setParams({ activeTab: undefined });
  });
  useEffect(() => {
    if (asked) follow();
  }, [asked]);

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
