import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { noop } from '../../core/utils';
import { fetchDeptsTree, visibleDepartments, type DepartmentRights, type DepartmentTreeNode } from '../../data/sets/departments';
import { untilAnswered } from '../../net/question';
import { isRefusal } from '../../net/request';
import { Alert } from '../../platform/alert';

/** The tree of departments, with those marked that grant these rights. It is asked for until there is an answer. */
export const useDeptsTree = (rights: DepartmentRights, onLoaded?: (tree: DepartmentTreeNode[]) => void) => {
  const [tree, setTree] = useState<DepartmentTreeNode[]>();
  const [failure, setFailure] = useState<'refused' | 'unanswered'>();
  const [presses, setPresses] = useState(0);
  const ask = useEffectEvent(() => fetchDeptsTree(rights));
  const take = useEffectEvent((departments: DepartmentTreeNode[]) => {
    setTree(departments);
    onLoaded?.(departments);
  });
  useEffect(() => {
    let isOpen = true;
    const attempt = () =>
      ask().catch((error) => {
        if (isOpen) setFailure(isRefusal(error) ? 'refused' : 'unanswered');
        throw error;
      });
    untilAnswered(attempt, () => isOpen).then((departments) => isOpen && take(departments), noop);
    return () => {
      isOpen = false;
    };
  }, [presses]);
  const retry = () => {
    setFailure(undefined);
    setPresses(presses + 1);
  };
  return { tree, failure, retry };
};

/** Department → name, of those in the tree that grant these rights. Until they are known there are none, and an alert tells why. */
export const useDepartments = (rights: DepartmentRights) => {
  const { t } = useTranslation();
  const { tree, failure } = useDeptsTree(rights);
  useEffect(() => {
    if (failure) Alert.alert(t('mobile:failedFetchDepts'));
  }, [failure, t]);
  return useMemo(() => visibleDepartments(tree ?? []), [tree]);
};
