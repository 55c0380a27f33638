import { DefaultLoadingManager } from 'three'
import { fileAddress } from '@/core/fileAddress'

// Whoever imports this file has all loaders of three.js read the files of this very version.
DefaultLoadingManager.setURLModifier(fileAddress)
