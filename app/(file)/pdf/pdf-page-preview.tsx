import { PageReader } from '@/components/document/PageReader';
import { useDocumentPages } from '@/lib/library/document-pages';
import { useIdParam, useIntParam, useTextParam } from '@/lib/route-params';

export default function PdfPagePreviewPage() {
  const load = useDocumentPages({
    given: useTextParam('pagesJson'),
    sourceId: useIntParam('sourceId'),
    nodeId: useIdParam('nodeId'),
  });
  return <PageReader title="PDF 原文" load={load} />;
}
