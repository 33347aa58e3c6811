import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fetchDeptsTree, type DepartmentRights, type DepartmentTreeNode } from '../../data/sets/departments';
import { Alert } from '../../platform/alert';

/** The tree of departments, with those marked that grant these rights. It is asked for once; without an answer it is empty. */
export const useDeptsTree = (rights: DepartmentRights, onLoaded?: (tree: DepartmentTreeNode[]) => void) => {
  const { t } = useTranslation();
  const [tree, setTree] = useState<DepartmentTreeNode[]>();
  const ask = useEffectEvent(() => fetchDeptsTree(rights));
  const take = useEffectEvent((reply: Awaited<ReturnType<typeof fetchDeptsTree>>) => {
    if (!reply?.success) Alert.alert(t('mobile:failedFetchDepts'));
    const departments = reply?.departments ?? [];
    setTree(departments);
    onLoaded?.(departments);
  });
  useEffect(() => {
    let open = true;
    void ask().then((reply) => open && take(reply));
    return () => {
      open = false;
    };
  }, []);
  return tree;
};
