import { studyApi } from '@/lib/api/study';
import { useLoad } from '@/lib/load';
import { mergeTabUploadFormatsFromApi } from './upload-formats';
import type { UploadTab } from './upload-tabs';

/** The formats that a tab takes, as the server says or, until it does, as usual. */
export function useUploadFormats(tab: UploadTab) {
  const { data } = useLoad(studyApi.getAiCreateQuickConfig, undefined, { once: true });
  return mergeTabUploadFormatsFromApi(data?.tab_upload_formats)[tab];
}
